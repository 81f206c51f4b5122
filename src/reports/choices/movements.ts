/*
 * Makes the tick lists for movement types and entry statuses; a report reads what is ticked from
 * `kinds`, as numbers.
 */
import { Entry } from '../../model/Entry';
import { create } from '../../platform/ui/Component';
import { SelectFieldSet } from '../../platform/ui/fields/SelectFieldSet';

interface Kind {
  id: number;
  text: string;
}

/** Kinds to tick, below a box for all of them. */
class KindsFieldSet extends SelectFieldSet<Kind> {
  static override readonly tag: string = 'kinds-field-set';
  override labelFn = ({ text }: Kind) => text;

  /**
   * The selection is turned into numbers, and 0 is dropped because it is not the id of a kind to
   * report.
   */
  get kinds(): number[] {
    return this.getSelected()
      .map(Number)
      .filter((kind) => kind !== 0);
  }
}

/**
 * The ids come from the position, 1 for the first text to 5 for the last, so reordering or
 * inserting a text changes what an id means.
 */
const movementTypes = ['שיעור', 'טסט', 'מ.פ', 'תאוריה', 'כספים'].map((text, index) => ({ id: index + 1, text }));
const statuses = [
  { id: Entry.STATUS_RESERVATION, text: 'הזמנה' },
  { id: Entry.STATUS_COMPLETE, text: 'בוצע' },
  { id: Entry.STATUS_CANCELLED, text: 'בוטל' },
  { id: Entry.STATUS_CANCELLED_CHARGED, text: 'בוטל וחוייב' },
];

export const pickMovementTypes = (ticked: readonly number[]) =>
  create(KindsFieldSet, { title: 'תנועות', store: movementTypes, selectedIndices: ticked });
export const pickStatuses = (ticked: readonly number[]) =>
  create(KindsFieldSet, { title: 'סטטוס', store: statuses, selectedIndices: ticked });
