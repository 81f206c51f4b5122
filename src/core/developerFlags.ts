/** What a developer switches on for one run of the application. */
export const developerFlags = {
  /** Leaves past reservations alone. */
  disableAutoDone: false,
  displayEntryIdsInCalendar: false,
  startWithWeeklyCalendar: false,
  /** Whether a backup may be insisted on; no screen does. */
  forcedBackup: true,
  /** For whatever is being worked on. */
  ruskDebug: false,
};
