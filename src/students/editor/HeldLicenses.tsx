/*
 * Edits a student's licences as lines of a field set, each pairing a record with a select field.
 * Stored and new records both go through `#show`, which keeps the pair in `#lines`. A removed line
 * loses its field on screen but stays in that list, so that `read` can still mark its record.
 */
import { licensesManager } from '../../managers/LicensesManager';
import { StudentLicense } from '../../model/StudentLicense';
import { Button, Component, create, FieldSet, SelectField } from '../../platform/ui';
import { alert } from '../../platform/ui/messageBox';
import { showLicense } from '../../ui/showLicense';

interface Line {
  license: StudentLicense;
  field: SelectField<number>;
}

const isShown = ({ field }: Line) => !field.isDestroyed;

const NONE = 0;

/** The licences that a student holds already, a line each. The records take over what the lines show in `read`. */
export class HeldLicenses extends Component {
  static override readonly tag: string = 'held-licenses';

  readonly #options = [{ text: '', value: NONE }, ...licensesManager.getAllLicensesForSelectField()];
  readonly #fields = create(FieldSet, { hidden: true });
  /** Those that were removed too. */
  readonly #lines: Line[] = [];
  #added = 0;

  set licenses(licenses: Iterable<StudentLicense>) {
    for (const license of licenses) if (!license.isDeleted) this.#show(license);
  }

  /** Adds an empty line; never more of them than there are licences. */
  add(): void {
    // The options hold an empty one besides the licences: with 3 licences there are 4 options, and
    // a fourth call adds nothing.
    if (this.#added >= this.#options.length - 1) return;
    this.#added++;
    this.#show(new StudentLicense()).focus();
  }

  /** All records of this opening, as they are to be stored; those removed are marked so. */
  read(): StudentLicense[] {
    for (const line of this.#lines) {
      line.license.licenseId = Number(line.field.value);
      line.license.isDeleted = isShown(line) ? 0 : 1;
    }
    // A new record without a licence is dropped; a stored one is kept whatever its line shows, so
    // that its change or removal gets stored.
    return this.#lines.map(({ license }) => license).filter(({ phantom, licenseId }) => !phantom || licenseId !== NONE);
  }

  #show(license: StudentLicense): SelectField<number> {
    // The callbacks use `field`, which has no value until `create` returns, so none of them may
    // run during the creation.
    const field: SelectField<number> = create(SelectField<number>, {
      name: 'licenseSelectfield',
      label: 'רשיון',
      options: this.#options,
      value: license.licenseId,
      children: [
        <Button
          icon="Info"
          look="plain"
          ariaLabel="תאור רשיון"
          onTap={() => showLicense(licensesManager.getLicenseById(Number(field.value)))}
        />,
        <Button icon="trash" look="plain" ariaLabel="הסר רשיון" onTap={() => this.#remove(field)} />,
      ],
      onChange: (_field, licenseId, old) => this.#refuseTwice(field, licenseId, old),
    });
    this.#lines.push({ license, field });
    this.#fields.add(field);
    this.#fields.hidden = false;
    return field;
  }

  #refuseTwice(field: SelectField<number>, licenseId: number | null, old: number | null): void {
    // Removed lines do not count, so their licence can be chosen again. Empty lines may repeat.
    const isHeld = this.#lines.some((line) => isShown(line) && line.field !== field && line.field.value === licenseId);
    if (!licenseId || !isHeld) return;
    field.setValue(old, { silent: true });
    void alert('לא ניתן ליצור רשומות כפולות');
  }

  #remove(field: SelectField<number>): void {
    field.destroy();
    // This has to follow `destroy`, since `isShown` goes by it; the set hides along with its last
    // line.
    this.#fields.hidden = !this.#lines.some(isShown);
  }

  protected override build(): void {
    this.append(this.#fields);
  }
}
