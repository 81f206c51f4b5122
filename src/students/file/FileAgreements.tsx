/*
 * Shows the agreements of a study file as ordered lines, each valid until its end, with the
 * student's signature below. `open` loads everything once; until then `#fileId` is 0 and adding,
 * signing and reading do nothing. Changes live in the lines, in `#removed` and in `#signature`
 * until the file is stored: `read` hands the links to the file, while `store` writes the signature
 * separately. Ends must not decrease from top to bottom, which `add`, `#remove` and `#keepOrder`
 * see to.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { SelectOption } from '../../core/selectOptions';
import type { Database } from '../../database/Database';
import { agreementsManager } from '../../managers/AgreementsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { OPEN_END } from '../../model/periods';
import type { StudentFile } from '../../model/StudentFile';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { StudentFileSignature } from '../../model/StudentFileSignature';
import { toSeconds } from '../../platform/DateUtils';
import { alert, Button, Component, create, FieldSet, Form } from '../../platform/ui';
import { ask } from '../../ui/ask';
import { run } from '../../ui/run';
import { AgreementLine } from './AgreementLine';
import './FileAgreements.css';

const { AgreementEditRequested, SignatureCreated, SignatureCreationRequested } = controllerEvents;

const now = () => toSeconds(new Date());

/** By which agreements a study file is priced, one after another, and the student's signature below them. */
export class FileAgreements extends Component {
  static override readonly tag: string = 'file-agreements';

  #fileId = 0;
  #options: readonly SelectOption[] = [];
  /**
   * Stored links whose lines are gone; `read` passes them on marked as deleted, as leaving them
   * out wouldn't tell that they were removed.
   */
  #removed: StudentFileAgreement[] = [];
  #signature: StudentFileSignature | undefined;
  #isSigned = false;
  readonly #lines = create(Form, {});
  readonly #image = (<img class="student-signature" alt="חתימת התלמיד" hidden />) as HTMLImageElement;

  protected override build(): void {
    this.append(
      this.#lines,
      <FieldSet title="חתימת התלמיד">
        {this.#image}
        <div class="field-set-buttons">
          <Button text="יצירת חתימה" onTap={() => void run(() => this.#sign(), { mask: false })} />
        </div>
      </FieldSet>,
    );
  }

  get #shown(): AgreementLine[] {
    return this.all(AgreementLine);
  }

  /** Loads what is stored, the first time that the user looks at it. */
  async open({ id }: StudentFile): Promise<void> {
    if (this.#fileId) return;
    // Comes before the options and links are loaded, so that neither is read while the cleaning up
    // is still going on.
    await agreementsManager.deleteAgreementsWithoutPrices();
    const [file, signatures] = await Promise.all([
      studentsManager.loadStudentFileByIdAndConfig(id, {
        associations: {
          studentFileAgreement: {
            fields: { order: { expirationDate: 'asc' } },
            associations: { agreement: { optional: true } },
          },
        },
      }),
      studentsManager.loadStudentFileSignaturesByConfig({
        fields: { conditions: { studentFileId: { equals: id } }, heavy: ['signature'] },
      }),
      this.#loadOptions(),
    ]);
    // Set only when all has arrived. If loading fails it stays 0, so `read` doesn't take the empty
    // page for a file without agreements, and `open` can be tried again.
    this.#fileId = id;
    this.#signature = signatures.first();
    this.#showSignature();
    for (const link of file?.studentFileAgreements ?? []) this.#show(link);
    this.#markCurrent();
  }

  /** All agreements that have prices, those out of use too. */
  async #loadOptions(): Promise<void> {
    const agreements = await agreementsManager.loadAgreementsByConfig({
      associations: { agreementDateRange: {} },
      fields: { order: { orderIndex: 'asc' } },
    });
    this.#options = agreements.records
      .filter(({ dateRanges }) => dateRanges.getCount())
      .map(({ id, description }) => ({ text: description, value: id }));
  }

  #show(link: StudentFileAgreement): AgreementLine {
    const line = create(AgreementLine, {
      link,
      onEdit: (agreementId) => void run(() => this.#edit(agreementId), { mask: false }),
      onRemove: () => void this.#remove(line),
      onMove: () => this.#keepOrder(line),
    });
    line.offer(this.#options);
    this.#lines.append(line);
    return line;
  }

  #markCurrent(): void {
    const lines = this.#shown;
    // With ends at 100, 200 and open, and now at 150, the second line is current. If all have
    // ended, the last one counts.
    const current = lines.find(({ end }) => end > now()) ?? lines.at(-1);
    for (const line of lines) line.isCurrent = line === current;
  }

  /** A new agreement follows the last one, which ends now, but never before the one above it. */
  add(): void {
    if (!this.#fileId) return;
    const [last, above] = this.#shown.toReversed();
    // If the line above ends at 500 and now is 300, the last one ends at 500 too and so covers no
    // time. Without a line above, now is taken.
    if (last) last.end = Math.max(now(), above?.end ?? 0);
    const line = this.#show(new StudentFileAgreement({ studentFileId: this.#fileId }));
    this.#markCurrent();
    line.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  }

  async #remove(line: AgreementLine): Promise<void> {
    const lines = this.#shown;
    if (lines.length < 2) return alert('אי אפשר למחוק את ההסכם היחיד');
    // The last line has to stay open-ended, so the one above inherits that.
    if (line === lines.at(-1)) lines.at(-2)!.end = OPEN_END;
    // A link that was never stored needs no deletion and goes with its line.
    if (!line.link.phantom) this.#removed.push(line.link);
    line.destroy();
    this.#markCurrent();
  }

  /** No agreement ends before the one above it, or after the one below. */
  #keepOrder(line: AgreementLine): void {
    const lines = this.#shown;
    const index = lines.indexOf(line);
    // Between neighbours ending at 100 and 300, an end of 50 becomes 100 and one of 400 becomes
    // 300. The setter is silent, so this correction doesn't call the method again.
    line.end = Math.min(Math.max(line.end, lines[index - 1]?.end ?? 0), lines[index + 1]?.end ?? OPEN_END);
    this.#markCurrent();
  }

  async #edit(agreementId: number): Promise<void> {
    if (!(await ask(this, new AgreementEditRequested({ agreementId })))) return;
    await this.#loadOptions();
    // The edited agreement may have a new name or no prices left; each line gets the new options
    // and keeps its choice.
    for (const line of this.#shown) line.offer(this.#options);
  }

  async #sign(): Promise<void> {
    if (!this.#fileId) return;
    // A signature that exists is signed anew instead of adding a second one for the file.
    const studentFileSignature =
      this.#signature ?? new StudentFileSignature({ studentFileId: this.#fileId, signatureDate: now() });
    const request = new SignatureCreationRequested({ title: 'הסכמים-חתימת תלמיד', studentFileSignature });
    // The answer only tells that it was signed; the image is read from the object that went out
    // with the request.
    if (!(await ask(this, request, SignatureCreated))) return;
    this.#signature = studentFileSignature;
    this.#isSigned = true;
    this.#showSignature();
  }

  #showSignature(): void {
    const image = this.#signature?.signature;
    this.#image.hidden = !image;
    if (image) this.#image.src = image;
  }

  /** Gives the file its agreements as they are shown. Those who never looked at them change nothing. */
  async read(file: StudentFile): Promise<void> {
    if (!this.#fileId) return;
    const usual = await agreementsManager.loadDefaultAgreementId();
    // Lines without a choice get the default agreement, or number 1 if no default is found.
    const links = this.#shown.map((line) => line.read(usual ?? 1));
    // Copies are marked, not the kept links, so reading twice gives the same result.
    const removed = this.#removed.map((link) => new StudentFileAgreement({ ...link.getData(), isDeleted: 1 }));
    file.studentFileAgreements.setRecords([...links, ...removed]);
  }

  /** Stores what was signed here. */
  async store(db: Database): Promise<void> {
    // Without a signing in this session the stored signature is not written again.
    if (this.#isSigned) await db.saveStudentFileSignature(this.#signature!);
  }
}
