/*
 * Shows a declaration in Hebrew or Arabic with the student's signature, and takes a new signature
 * unless it is read-only. `#write` refills the same elements for each language, so the signature
 * box stays as it is. Signing asks another screen for the image, stores it, shows it briefly and
 * then completes this screen with an event. Fetching and saving both go through `#signed`, which
 * picks the record that holds the signature.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { entriesManager } from '../managers/EntriesManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { Signed } from '../model/signature';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { create, FieldSet, SegmentedButton } from '../platform/ui';
import { Screen } from '../ui/Screen';
import { SignatureBox } from '../ui/SignatureBox';
import { healthDeclarations } from './healthDeclarations';
import './HealthDeclaration.css';

const { CoronaSignatureEdited, SignatureCreated, SignatureCreationRequested } = controllerEvents;

/** How long the new signature is shown before the screen closes, in milliseconds. */
const GLANCE = 550;

/** What the student of a lesson or a test declares and signs before it. */
export class HealthDeclaration extends Screen {
  static override readonly tag: string = 'health-declaration';

  /**
   * Must be set before `build` runs, which already reads it through `#write`.
   */
  entry!: CalendarItem;
  readOnly = false;

  readonly #text = (<div />) as HTMLElement;
  readonly #caption = (<span />) as HTMLElement;
  readonly #declaration = create(FieldSet);

  /**
   * A test of other students holds the signature itself; for other items it is on their student
   * entry. The `!` relies on such an item having `getStudentEntry`, and the call throws if it
   * doesn't.
   */
  get #signed(): Signed {
    return this.entry instanceof TestOtherStudents ? this.entry : this.entry.getStudentEntry!();
  }

  protected override build(): void {
    this.title = 'חתימה קורונה';
    this.append(
      <SegmentedButton
        options={[
          { name: 'Hebrew', text: 'עברית' },
          { name: 'Arabic', text: 'ערבית' },
        ]}
        pressed="Hebrew"
        onToggle={(_, { name }, isPressed) => isPressed && this.#write(name as keyof typeof healthDeclarations)}
      />,
      this.#declaration,
    );
    // When read-only, the spread of `false` adds no property, so the box gets no `onSign`.
    this.#declaration.add([
      this.#text,
      <SignatureBox {...(!this.readOnly && { onSign: () => void this.#sign() })}>{this.#caption}</SignatureBox>,
    ]);
    // Hebrew matches the button that starts out pressed.
    this.#write('Hebrew');
  }

  protected override initialize(): void {
    super.initialize();
    void this.run(async () => {
      // The signature is fetched apart from the entry, so the text can be there before the image.
      this.get(SignatureBox).signature = await this.#signed.fetch('coronaSignature');
    });
  }

  #write(language: keyof typeof healthDeclarations): void {
    const { heading, opening, lines, signature } = healthDeclarations[language];
    const { entry } = this;
    // An item without a student leaves the name and number empty instead of failing.
    const student = entry instanceof TestOtherStudents ? entry.otherStudent : entry.getStudent?.();
    this.#declaration.title = heading + entry.getEntry().dateStringForCard();
    // Replacing all children removes the former language's lines before the new ones appear.
    this.#text.replaceChildren(
      <b>{opening(student?.getFormattedName() ?? '', student?.person?.idNum ?? '')}</b>,
      ...lines.map((line) => <p>{line}</p>),
    );
    this.#caption.textContent = signature;
  }

  async #sign(): Promise<void> {
    const request = new SignatureCreationRequested({ title: 'חתימת תלמיד', coronaSignature: true });
    const signed = await this.ask(request, SignatureCreated);
    // Without a signature from the other screen nothing is stored, and this one stays open.
    if (!signed) return;
    const signature = signed.coronaSignature || '';
    const isStored = await this.run(() => entriesManager.saveHealthSignature(this.#signed, signature));
    // If saving didn't succeed, the box keeps its former signature and no event goes out, so the
    // student can sign again.
    if (!isStored) return;
    this.get(SignatureBox).signature = signature;
    // The event that completes the screen waits, since completing at once would close it before
    // the new signature is seen.
    setTimeout(() => this.complete(new CoronaSignatureEdited({ entry: this.entry })), GLANCE);
  }
}
