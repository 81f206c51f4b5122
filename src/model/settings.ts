import { service } from '../core/services';

/** A user setting that holds a number; one that is not held counts as 0. */
export const userSetting = (key: string): number => Number(service('SettingsManager').getUserSetting(key)) || 0;
