/*
 * Lists the sponsors with their phone and opening balance, and offers the actions for each.
 * Editing and the card both open through the same edit request and differ only in `jumpToCard`,
 * while the students are shown over the list. `ListScreen` drives the loading, the row menu and
 * the deletion through the members overridden here.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { sponsorsManager } from '../../managers/SponsorsManager';
import type { Sponsor } from '../../model/Sponsor';
import { drawAmount } from '../../ui/amounts';
import { ListScreen } from '../../ui/ListScreen';
import { cellPhoneColumn, nameColumn, sortPeople } from '../../ui/people';
import { showSponsorStudents } from './showSponsorStudents';

const { SponsorCreationRequested, SponsorEditRequested } = controllerEvents;

/** The bodies that pay for students. */
export class SponsorsList extends ListScreen<Sponsor> {
  static override readonly tag: string = 'sponsors-list';

  protected override readonly columns = [
    nameColumn('40%'),
    cellPhoneColumn('35%'),
    {
      title: 'יתרת פתיחה',
      width: '25%',
      field: 'existingBalance',
      renderer: ({ existingBalance }: Sponsor) => drawAmount(existingBalance),
    } as const,
  ];

  protected override build(): void {
    this.title = 'גופי מימון';
    this.addButtonVisible = true;
    super.build();
  }

  /**
   * The person is loaded along with each sponsor, because the name and phone are kept there and
   * not on the sponsor.
   */
  protected override async load() {
    return sortPeople(await sponsorsManager.loadSponsorsByConfig({ associations: { person: {} } }));
  }

  protected override actions(sponsor: Sponsor) {
    // The requests carry only the id, so the editor loads the sponsor for itself and doesn't share
    // the list's record.
    const { id: sponsorId } = sponsor;
    return [
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(sponsor) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new SponsorEditRequested({ sponsorId })) },
      { text: 'תלמידים', icon: 'User-Group', tap: () => this.run(() => showSponsorStudents(sponsor)) },
      { text: 'כרטסת', icon: 'Bill', tap: () => this.edit(new SponsorEditRequested({ sponsorId, jumpToCard: true })) },
    ];
  }

  protected override readonly deletion = () => ({
    question: 'האם אתה בטוח שברצונך למחוק?',
    refusal: 'לא ניתן למחוק גוף מימון זה',
    // Decides between the refusal and the deletion: a sponsor with students assigned, for
    // instance, is in use and stays.
    isInUse: (id: number) => sponsorsManager.isInUse(id),
    delete: (id: number) => sponsorsManager.deleteSponsor(id),
  });

  protected override addItem() {
    return this.edit(new SponsorCreationRequested());
  }
}
