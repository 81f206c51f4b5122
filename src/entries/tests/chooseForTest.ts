import { licensesManager } from '../../managers/LicensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { chooseFromList } from '../../platform/ui/pickers/chooseOption';
import type { Option } from '../../platform/ui/pickers/options';

/** A single option needs no question. */
async function chooseAmong(options: readonly Option<number>[], title: string): Promise<number | undefined> {
  return options.length > 1 ? chooseFromList(options, { title }) : options[0]?.value;
}

/** The kind of licence that tests are for whose students are chosen later. */
export const chooseLicenseCategory = () =>
  chooseAmong(licensesManager.getLicenseCategoriesForPicker(), 'בחר רשיונות לטסט');

/** In minutes. */
export function chooseTestDuration(): Promise<number | undefined> {
  const durations: number[] = JSON.parse(settingsManager.getUserSetting('possibleTestDurations'));
  return chooseAmong(
    durations.map((value) => ({ text: String(value), value })),
    'בחר את אורך הטסט',
  );
}
