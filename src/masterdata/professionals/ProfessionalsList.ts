/*
 * Lists the professionals with their phone, type and activity, and lets the user switch one on or
 * off, edit one or add one. The people are loaded with their persons, which hold the names, and
 * sorted afterwards in memory. Edits and additions go out as events; a change of activity is
 * stored right here.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { professionalManager } from '../../managers/ProfessionalManager';
import { Professional } from '../../model/Professional';
import { ListScreen } from '../../ui/ListScreen';
import { activityColumn, cellPhoneColumn, nameColumn, sortPeople } from '../../ui/people';

const { ProfessionalCreationRequested, ProfessionalEdited, ProfessionalEditRequested } = controllerEvents;

/** Those outside the school who hold internal tests, or whose students come for tests. */
export class ProfessionalsList extends ListScreen<Professional> {
  static override readonly tag: string = 'professionals-list';

  protected override readonly columns = [
    nameColumn('40%'),
    cellPhoneColumn('25%'),
    {
      title: 'סוג',
      width: '20%',
      // Two labels cover every value: whatever isn't TYPE_PROFESSIONAL shows as מורה.
      value: ({ type }: Professional) => (type === Professional.TYPE_PROFESSIONAL ? 'מ.מקצועי' : 'מורה'),
    },
    activityColumn('10%'),
  ];

  protected override build(): void {
    this.title = 'מ. מקצועי/מורה';
    this.addButtonVisible = true;
    super.build();
  }

  protected override async load() {
    return sortPeople(await professionalManager.loadProfessionalsByConfig({ associations: { person: {} } }));
  }

  protected override isActive({ isActive }: Professional) {
    // The flag is stored as a number, so it is compared with 1 to give the base class a boolean.
    return isActive === 1;
  }

  protected override actions(professional: Professional) {
    const { id: professionalId } = professional;
    return [
      this.activation(professional, async (changed) => {
        // Stored before the event goes out, so listeners that read the record again find the new
        // state. If saving fails, nothing is announced.
        await professionalManager.saveProfessional(changed);
        this.fire(new ProfessionalEdited({ professionalId }));
      }),
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new ProfessionalEditRequested({ professionalId })) },
    ];
  }

  protected override addItem() {
    return this.edit(new ProfessionalCreationRequested());
  }
}
