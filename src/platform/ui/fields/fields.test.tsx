/*
 * Runs the fields in a real browser, with typing, taps and key presses, and compares the value a
 * field holds with what its input shows and what `change` reports. Most tests put one component on
 * the page through `show`, which is destroyed after the test; a few only create a field and read
 * its value. The last test fills a whole form by name and reads it back.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { type Component, create } from '../Component';
import { mask, unmask } from '../Mask';
import { press, seen } from '../testing';
import { CheckboxField, RadioField } from './CheckboxField';
import { FieldSet } from './FieldSet';
import { Form, setFieldValue } from './Form';
import { NumberField, SpinnerField } from './NumberField';
import { SelectField } from './SelectField';
import { DigitsField, TextField } from './TextField';
import { ToggleField } from './ToggleField';

let shown: Component | undefined;
afterEach(() => shown?.destroy());

/**
 * Remembers only the latest component for the clean-up, so a test should show no more than one.
 */
function show<T extends Component>(component: Node): T {
  shown = component as T;
  document.body.append(shown);
  return shown as T;
}

describe('fields', () => {
  test('tell of changes by the user and by code, with the old value, unless they are silent', async () => {
    const change = vi.fn();
    const field = show<TextField>(<TextField label="עיר" value="חיפה" onChange={change} />);
    expect(change).not.toHaveBeenCalled();
    await userEvent.fill(field.querySelector('input')!, 'עכו');
    expect(change).toHaveBeenLastCalledWith(field, 'עכו', 'חיפה');
    field.value = 'יפו';
    expect(change).toHaveBeenLastCalledWith(field, 'יפו', 'עכו');
    change.mockClear();
    // The value is already this one, so nothing has changed; the next line does change it, but
    // silently.
    field.value = 'יפו';
    field.setValue('לוד', { silent: true });
    expect(change).not.toHaveBeenCalled();
    // Goes back to the value the field was created with, past all that was set since.
    field.reset();
    expect(field.value).toBe('חיפה');
  });

  test('that are disabled still tell of a tap', async () => {
    const tap = vi.fn();
    const field = show(<TextField label="סכום" value="5" disabled onTap={tap} />);
    await userEvent.click(field.querySelector('.field-control')!);
    expect(tap).toHaveBeenCalledOnce();
  });

  test('hold numbers within their bounds, or none', async () => {
    const price = show<NumberField>(<NumberField label="מחיר" minValue={10} maxValue={99} />);
    const input = price.querySelector('input')!;
    expect(price.value).toBeNull();
    // The value is limited to 99 at once, while the input may go on showing 250 until the typing
    // ends.
    await userEvent.fill(input, '250');
    expect(price.value).toBe(99);
    // Leaving the input fires its native `change`, and only then is the 250 on the screen
    // replaced.
    await userEvent.tab();
    expect(input.value).toBe('99');
    await userEvent.clear(input);
    expect(price.value).toBeNull();
    // The bound counts although it is named after the value.
    expect(create(NumberField, { value: 5, minValue: 10 }).value).toBe(10);
  });

  test('let a typed number take the place of the one that is there, wherever the finger lands', async () => {
    const price = show<NumberField>(<NumberField label="מחיר" value={0} />);
    // One pixel from the left edge the caret would land before the 0, and typing 1 would make 10.
    // The click selects the 0 instead, so the 1 replaces it.
    await userEvent.click(price.querySelector('input')!, { position: { x: 1, y: 5 } });
    await userEvent.keyboard('1');
    // What the screen does meanwhile doesn't begin anew.
    mask();
    unmask();
    // These digits follow the 1 and make 120. Had the number been selected again when the mask
    // went, 20 would be left.
    await userEvent.keyboard('20');
    expect(price.value).toBe(120);
  });

  test('keep a number that a finger returns to, though phones leave it selected', async () => {
    const price = show<NumberField>(<NumberField label="מחיר" value={150} />);
    // Selects the whole number, which stands in for what phones leave selected.
    price.focus();
    // The test runs inside a frame, but the tap is placed in the coordinates of the page around
    // it, so the frame's own offset is added.
    const frame = frameElement!.getBoundingClientRect();
    const { left, top } = price.querySelector('input')!.getBoundingClientRect();
    await cdp().send('Input.synthesizeTapGesture', { x: frame.left + left + 1, y: frame.top + top + 20 });
    await userEvent.keyboard('5');
    // Where the caret lands doesn't matter: 5150 and 1505 both contain 150. A replaced number
    // would be just 5.
    expect(String(price.value)).toContain('150');
  });

  test('keep the leading zero of a telephone number', () => {
    const phone = create(DigitsField, { value: '0501234567', minValue: 10 });
    expect(phone.value).toBe('0501234567');
    // A number set by code is limited, so 5 becomes '10'; the same digit as a string, further
    // down, is taken as it is.
    phone.value = 5 as never;
    expect(phone.value).toBe('10');
    phone.value = '5';
    expect(phone.value).toBe('5');
  });

  test('step without rounding faults and fall back when emptied', async () => {
    const share = show<SpinnerField>(
      <SpinnerField label="חלק" value={0.1} stepValue={0.1} minValue={0} maxValue={0.3} />,
    );
    // The presses lead from 0.1 to 0.2 and 0.3; the third would make 0.4 and is held at
    // `maxValue`.
    press('חלק יותר');
    press('חלק יותר');
    press('חלק יותר');
    expect(share.value).toBe(0.3);
    await userEvent.clear(share.querySelector('input')!);
    // No `defaultValue` is given, so the emptied field falls back to 0, which lies within the
    // bounds.
    expect(share.value).toBe(0);
  });
});

describe('a select field', () => {
  const options = [
    { value: 1, text: 'יונדאי' },
    { value: 2, text: 'טויוטה', class: 'inactive-label' },
  ];

  test('has its first option until another is chosen, and strikes out what is no longer used', async () => {
    const change = vi.fn();
    const field = show<SelectField<number>>(<SelectField label="רכב" options={options} onChange={change} />);
    expect(field.value).toBe(1);
    field.querySelector('button')!.click();
    expect(getComputedStyle(seen('.inactive-label')!).textDecorationLine).toBe('line-through');
    press('טויוטה');
    // The choice arrives through a promise, so the value changes some time after the press.
    await vi.waitFor(() => expect(field.value).toBe(2));
    expect(change).toHaveBeenCalledExactlyOnceWith(field, 2, 1);
  });

  test('keeps a value that is no longer offered until the user chooses another', async () => {
    const field = show<SelectField<number>>(<SelectField label="רכב" options={options} value={2} />);
    // Takes away the option that is chosen. The field remembers the last one it showed, so both
    // value and text outlive the list.
    field.options = options.slice(0, 1);
    expect(field.value).toBe(2);
    expect(field.textContent).toContain('טויוטה');
    field.querySelector('button')!.click();
    press('יונדאי');
    await vi.waitFor(() => expect(field.value).toBe(1));
    expect(field.textContent).not.toContain('טויוטה');
  });

  test('tells when it follows what is offered', () => {
    const change = vi.fn();
    // Without options there is nothing to begin with, so the value is null until some are offered.
    const field = show<SelectField<number>>(<SelectField label="רכב" onChange={change} options={[]} />);
    field.options = options;
    expect(change).toHaveBeenLastCalledWith(field, 1, null);
    // Only option 2 is left and the value moves to it, but the count of calls stays at the one
    // from before.
    field.setOptions(options.slice(1), { silent: true });
    expect([field.value, change.mock.calls.length]).toEqual([2, 1]);
    field.options = [];
    // The old value is 2 although nobody was told of it: silence holds back the event, not the
    // change.
    expect(change).toHaveBeenLastCalledWith(field, null, 2);
  });
});

test('a form carries values as records hold them', () => {
  const form = show<Form>(
    <Form>
      <FieldSet title="פרטים">
        <TextField name="city" value="חיפה" />
        <CheckboxField name="glasses" />
        <ToggleField name="active" />
        <RadioField name="gender" label="זכר" />
        <RadioField name="gender" label="נקבה" />
      </FieldSet>
      <FieldSet>
        <RadioField name="gender" value={true} />
      </FieldSet>
    </Form>,
  );
  // A pair of radios counts as one value, the index of the one that is on: 1 stands for the
  // second.
  const values = { city: 'עכו', glasses: 1, active: 1, gender: 1 };
  // No field is called `unknown`, so its 3 is dropped and must not turn up in `getValues`.
  for (const [name, value] of Object.entries({ ...values, unknown: 3 })) setFieldValue(form, name, value);
  expect(form.getValues()).toEqual(values);
  press('זכר');
  const radios = form.all(RadioField).map(({ checked }) => checked);
  // The third radio has the same name but stands in another field set. It keeps its tick, both
  // when the form sets the first two and when one of those is pressed.
  expect(radios).toEqual([true, false, true]);
});
