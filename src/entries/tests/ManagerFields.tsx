/*
 * Holds the fields for who gave an internal test, how the two settle and for what sum. `assign`
 * fills them from a test once the list of managers is loaded, and only then starts to follow
 * changes of the manager. Method and sum can be edited only while a manager is chosen, which
 * `#lock` enforces after filling and after each change.
 */
import { professionalManager } from '../../managers/ProfessionalManager';
import { settingsManager } from '../../managers/SettingsManager';
import { Professional } from '../../model/Professional';
import type { Test } from '../../model/Test';
import { create, NumberField, SelectField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';

const { SETTLING_METHOD_PROFESSIONAL_NONE } = Professional;

/** The professional manager who gave an internal test, and how the two settle it. */
export class ManagerFields extends FieldSet {
  static override readonly tag: string = 'manager-fields';

  readonly #manager = create(SelectField<number>, { name: 'teacherTesterId', label: 'שם' });
  readonly #method = create(SelectField<number>, {
    name: 'teacherTesterSettlingMethod',
    label: 'צורת התחשבנות',
    options: professionalManager.getSettlingMethodsForSelectField(),
  });
  readonly #sum = create(NumberField, { name: 'teacherTesterSum', label: 'סכום', children: '₪' });

  /** Shows what is stored; without a settlement, what is usual. */
  async assign(test: Test): Promise<void> {
    this.#manager.options = await professionalManager.loadProfessionalsForSelectField();
    const { professional } = test;
    if (professional) this.#manager.choose({ text: professional.getFormattedName(), value: professional.id });
    this.#method.value = test.teacherTesterSettlingMethod || SETTLING_METHOD_PROFESSIONAL_NONE;
    // `||` takes a stored sum of 0 for none, so the field then shows the sum from the user
    // settings.
    this.#sum.value = test.teacherTesterSum || settingsManager.getUserSetting('internalTestsSum');
    this.#lock();
    // Listening starts after the stored values are in place, so that filling them cannot replace a
    // stored method with the manager's default.
    this.#manager.on('change', (_field, id) => {
      // A cleared field gives no id, so 0 is looked up; if nobody is found, the method falls back
      // to none.
      const chosen = professionalManager.getProfessionalById(id ?? 0);
      this.#method.value = chosen?.defaultSettlingMethod || SETTLING_METHOD_PROFESSIONAL_NONE;
      this.#lock();
    });
  }

  #lock(): void {
    for (const field of [this.#method, this.#sum]) field.disabled = !this.#manager.value;
  }

  protected override build(): void {
    this.title = 'מנהל מקצועי';
    this.instructions = 'שים לב, צורת ההתחשבנות תשתנה אוטומטית בעת החלפת מנהל מקצועי לפי ההגדרה ברשומה שלו';
    super.build([this.#manager, this.#method, this.#sum]);
  }
}
