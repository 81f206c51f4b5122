/*
 * Edits one sponsor in two tabs: the details form and the sponsor's card. `load` supplies a stored
 * or a new record, `fill` puts it into the fields, and `validate`, `read`, `save` and `completion`
 * take it back out and announce the result. The opening balance is one signed number in the record
 * but two controls on screen, an amount and a debt or credit switch, so `fill` and `read` must
 * stay mirror images of each other.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Sponsor } from '../../model/Sponsor';
import {
  create,
  DigitsField,
  EmailField,
  FieldSet,
  Form,
  NumberField,
  SegmentedButton,
  Tab,
  TabPanel,
  TextAreaField,
  TextField,
} from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';
import { SponsorCard } from './SponsorCard';

const { SponsorCreated, SponsorEdited } = controllerEvents;

/** A body that pays for students, and what it was billed for and has paid. */
export class SponsorEditor extends PersonEditor<Sponsor> {
  static override readonly tag: string = 'sponsor-editor';

  /** Opens with the card. */
  jumpToCard = false;

  readonly #sign = create(SegmentedButton, {
    options: [
      { name: 'credit', text: 'זכות' },
      { name: 'debt', text: 'חובה' },
    ],
    pressed: 'debt',
    ariaLabel: 'זכות או חובה',
  });
  /**
   * Holds only the size of the balance, hence the minimum of 0; the sign comes from the switch
   * placed inside the field.
   */
  readonly #balance = create(NumberField, {
    name: 'existingBalance',
    label: 'מאזן פתיחה:',
    value: 0,
    minValue: 0,
    children: this.#sign,
  });

  protected override build(): void {
    this.title = this.recordId ? '' : 'צור גוף מימון';
    // `jumpToCard` is read here once, to choose the first tab. The card tab is disabled until the
    // sponsor has an id, and the card loads each time its tab is activated, so opening the details
    // alone doesn't fetch any documents.
    this.append(
      <TabPanel active={this.jumpToCard ? 'card' : 'basic'}>
        <Tab name="basic" title="בסיסי" icon="Info">
          <Form>
            <FieldSet>
              <TextField name="firstName" label="שם" required />
              <NumberField name="idNum" label="ח.פ" />
              {this.#balance}
            </FieldSet>
            <FieldSet>
              <TextField name="contactPerson" label="איש קשר" />
              <TextField name="referenceNumber" label="מספר ספק" />
              <TextField name="address" label="כתובת" />
              <TextField name="city" label="עיר" />
              <NumberField name="zipCode" label="מיקוד" />
              <DigitsField name="cellPhone" label="טלפון" />
              <DigitsField name="homePhone" label="טלפון בבית" />
              <DigitsField name="workPhone" label="טלפון בעבודה" />
              <DigitsField name="faxPhone" label="פקס" />
              <EmailField name="email" label="אי-מייל" />
              <TextAreaField name="comments" label="הערות" />
            </FieldSet>
          </Form>
        </Tab>
        <Tab
          name="card"
          title="כרטסת"
          icon="Bill"
          disabled={!this.recordId}
          onActivate={(tab) => void tab.get(SponsorCard).load()}
        >
          <SponsorCard sponsorId={this.recordId} />
        </Tab>
      </TabPanel>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    // A document may have been opened from the card, and changed.
    this.whenBack(() => {
      const { activeTab } = this.get(TabPanel);
      // Reloads only when the card is the tab in view; otherwise activating it later loads it
      // anyway.
      if (activeTab?.name === 'card') void activeTab.get(SponsorCard).load({ mask: false });
    });
  }

  /**
   * The panel is already built by now, so changing `jumpToCard` would have no effect and the tab
   * is switched directly. A request that doesn't mention the card leads back to the details.
   */
  override askedAgain({ jumpToCard = false }: { jumpToCard?: boolean }): void {
    this.get(TabPanel).activate(jumpToCard ? 'card' : 'basic');
  }

  protected override load() {
    return this.recordId
      ? sponsorsManager.loadSponsorByIdAndConfig(this.recordId, { associations: { person: {} } })
      : new Sponsor();
  }

  protected override async fill(sponsor: Sponsor): Promise<void> {
    await super.fill(sponsor);
    // A new sponsor keeps the title from `build` and the preset switch, so an amount typed without
    // touching the switch counts as debt.
    if (sponsor.phantom) return;
    this.title = sponsor.getFormattedName();
    this.#balance.value = Math.abs(sponsor.existingBalance);
    // A stored -500 appears as 500 with debt pressed. A stored 0 shows as credit, which makes no
    // difference when it is read back.
    this.#sign.pressed = sponsor.existingBalance < 0 ? 'debt' : 'credit';
  }

  /**
   * The checks are chained with `??`, so the first one that returns a complaint ends the chain.
   * The number is checked only if one was entered, as a sponsor may have none. `isTaken` is
   * awaited and stands last, so it runs only once the other checks have passed.
   */
  protected override async validate() {
    return (
      (this.text('idNum') ? this.hasBadIdNum({ title: 'מספר ח.פ אינו תקין' }) : undefined) ??
      this.lacks('firstName', { title: 'יש להזין שם' }) ??
      this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות') ??
      (await this.isTaken({ title: 'ח.פ קיים במערכת' }))
    );
  }

  protected override read(sponsor: Sponsor): void {
    super.read(sponsor);
    const amount = this.#balance.value ?? 0;
    // With debt pressed, 500 is stored as -500. The test of `amount` keeps an empty or zero
    // balance from becoming -0.
    sponsor.existingBalance = amount && this.#sign.pressed === 'debt' ? -amount : amount;
  }

  protected override save(sponsor: Sponsor) {
    return sponsorsManager.saveSponsor(sponsor);
  }

  protected override completion(sponsor: Sponsor, isNew: boolean) {
    return isNew ? new SponsorCreated({ sponsor }) : new SponsorEdited({ sponsor });
  }
}
