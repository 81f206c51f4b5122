/*
 * Narrows a list to chosen teachers or vehicles and keeps the choice as a JSON array of ids in a
 * user setting. `restoreChoice` turns the stored array into ids that fit the present records, and
 * the button shows the choice, asks for another and passes it on through `narrow`. The id 0 within
 * the array stands for all records.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import { Button } from '../../platform/ui/Button';
import { create } from '../../platform/ui/Component';
import { run } from '../../ui/run';

/** What the list can be narrowed to. */
export interface Narrowing<R extends { id: number }> {
  setting: 'studentListSelectedTeachers' | 'studentListSelectedVehicles';
  title: string;
  all: string;
  nameOf: (record: R) => string;
  isInUse: (record: R) => boolean;
}

export const byTeacher: Narrowing<Teacher> = {
  setting: 'studentListSelectedTeachers',
  title: 'בחר מורים',
  all: 'כל המורים',
  nameOf: (teacher) => teacher.getFormattedName(),
  isInUse: ({ isActive }) => isActive === 1,
};

export const byVehicle: Narrowing<Vehicle> = {
  setting: 'studentListSelectedVehicles',
  title: 'בחר רכבים',
  all: 'כל הרכבים',
  nameOf: (vehicle) => vehicle.toStringDescriptionOrLicensePlate(),
  isInUse: ({ active }) => active === 1,
};

const ALL = 0;

/** What was chosen the last time, or all; all means also those that have come since. */
export function restoreChoice<R extends { id: number }>({ setting }: Narrowing<R>, records: readonly R[]): number[] {
  const existing = records.map(({ id }) => id);
  const stored: number[] = JSON.parse(settingsManager.getUserSetting(setting) || '[]');
  // All is expanded afresh from the present records: stored [0,4] with records 4 and 7 gives
  // [0,4,7]. A setting that is still empty counts as all too.
  if (!stored.length || stored.includes(ALL)) return [ALL, ...existing];
  // Drops ids whose records are gone: stored [4,9] with records 4 and 7 gives [4].
  return stored.filter((id) => existing.includes(id));
}

/** A button that says what the list is narrowed to and lets the user choose; the choice is there the next time. */
export function createNarrowingButton<R extends { id: number }>(
  narrowing: Narrowing<R>,
  records: readonly R[],
  chosen: readonly number[],
  narrow: (ids: readonly number[]) => void,
): Button {
  const { setting, title, all: labelForAll, nameOf, isInUse } = narrowing;
  let ids = chosen;

  const caption = () => {
    const names = records.filter(({ id }) => ids.includes(id)).map(nameOf);
    // The label for all wins even though the array may list each record as well; with no matching
    // names the title serves as caption.
    return ids.includes(ALL) ? labelForAll : names.join(', ') || title;
  };
  const remember = () => {
    const value = JSON.stringify(ids);
    // Compares the JSON text, so an unchanged choice causes no write, while the same ids in
    // another order do.
    if (value === settingsManager.getUserSetting(setting)) return;
    void run(() => settingsManager.setUserSetting(setting, value), { mask: false });
  };
  const choose = async () => {
    const answer = await userInterfaceManager.promptUserToSelect(records, {
      title,
      labelForAll,
      selectedIndices: ids,
      labelFn: nameOf,
      labelClsFn: (record) => (isInUse(record) ? '' : 'inactive-label'),
      hideOnMaskTap: false,
    });
    // Closing the prompt without an answer keeps the old choice, and the button may have been
    // destroyed while the prompt was open.
    if (!answer || button.isDestroyed) return;
    ids = answer;
    button.text = caption();
    remember();
    narrow(ids);
  };

  const button = create(Button, { text: caption(), icon: 'down', look: 'plain', onTap: () => void choose() });
  // Stores the choice right away, so that ids dropped or added since the last time are settled in
  // the setting without a tap.
  remember();
  return button;
}
