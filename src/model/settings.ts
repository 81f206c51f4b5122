import { service } from '../core/services';
import type { NumberSettingKey } from '../core/userSettings';

/** A user setting that holds a number; one that is not held counts as 0. */
export const userSetting = (key: NumberSettingKey): number => Number(service('SettingsManager').getUserSetting(key)) || 0;
