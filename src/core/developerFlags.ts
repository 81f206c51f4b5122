/** What a developer switches on for one run of the application. */
export const developerFlags = {
  /** Leaves past reservations alone. */
  disableAutoDone: false,
  displayEntryIdsInCalendar: false,
};
