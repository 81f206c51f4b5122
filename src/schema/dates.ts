/** Local midnight of the day in which a time lies, both in whole seconds. */
export const startOfDay = (seconds: number) => Math.trunc(new Date(seconds * 1000).setHours(0, 0, 0, 0) / 1000);
