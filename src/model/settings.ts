/*
 * Reads one user setting from the settings service, typed by its key.
 */
import { service } from '../core/services';
import type { UserSettingKey, UserSettings } from '../core/userSettings';

export const userSetting = <K extends UserSettingKey>(key: K): UserSettings[K] =>
  service('SettingsManager').getUserSetting(key);
