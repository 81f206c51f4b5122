/*
 * Checks the passage of values between records and forms, and the order of choices in a select.
 * Real fields are built in JSX and filled through the form helpers, so the conversions of each
 * field type take part.
 */
import { expect, test } from 'vitest';
import { Person } from '../model/Person';
import { CheckboxField, RadioField } from '../platform/ui/fields/CheckboxField';
import { Form, getFieldValue, setFieldValue } from '../platform/ui/fields/Form';
import { NumberField } from '../platform/ui/fields/NumberField';
import { TextField } from '../platform/ui/fields/TextField';
import { setFormFieldsFromModel, setModelFieldsFromForm } from './formValues';
import { getDataForSelectFromStore } from './selectOptions';

test('an editor shows a record and writes back only what it shows', () => {
  const form = (
    <Form>
      <TextField name="firstName" />
      <TextField name="lastName" />
      <NumberField name="id" />
      <RadioField name="gender" />
      <RadioField name="gender" />
    </Form>
  ) as Form;
  const person = new Person({ id: 7, firstName: 'נועה', lastName: 'לוי', gender: 1, cellPhone: '050-1234567' });
  // `lastName` is left out here, so its field stays empty although the record has a value.
  setFormFieldsFromModel(person, form, ['lastName']);
  expect(form.getValues()).toEqual({ firstName: 'נועה', lastName: '', id: 7, gender: 1 });

  setFieldValue(form, 'firstName', 'דנה');
  setFieldValue(form, 'gender', 0);
  // A name without a field is passed over and doesn't throw.
  setFieldValue(form, 'nowhere', 1);
  // Without `lastName` in this list, the empty field would overwrite the stored name. `cellPhone`
  // survives for another reason: the form has no field for it.
  setModelFieldsFromForm(form, person, ['id', 'lastName']);
  expect(person.getData()).toMatchObject({
    id: 7,
    firstName: 'דנה',
    lastName: 'לוי',
    gender: 0,
    cellPhone: '050-1234567',
  });
});

test('flags are 0 and 1', () => {
  const form = (
    <Form>
      <CheckboxField name="hide" />
    </Form>
  ) as Form;
  setFieldValue(form, 'hide', '1');
  expect(getFieldValue(form, 'hide')).toBe(1);
  setFieldValue(form, 'hide', null);
  expect(getFieldValue(form, 'hide')).toBe(0);
  expect(getFieldValue(form, 'nowhere')).toBeNull();
});

test('choices stand in the order of their texts, equal ones as they came', () => {
  const people = ['סמי', 'אבי', '10', 'אבי'].map((firstName, index) => new Person({ id: index + 1, firstName }));
  const textOf = (person: Person) => person.firstName;
  // "10" sorts before the Hebrew names, and the two equal ones keep their order: 3, then 2 and 4,
  // then 1.
  expect(getDataForSelectFromStore(people, textOf).map(({ value }) => value)).toEqual([3, 2, 4, 1]);
  // With `true`, a choice's value is the record itself instead of its id.
  expect(getDataForSelectFromStore(people, textOf, true)[0]).toEqual({ text: '10', value: people[2] });
});
