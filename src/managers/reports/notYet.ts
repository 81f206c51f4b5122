/** An operation that has its form and no work yet: it fails. */
export const notYet =
  <A extends unknown[], R>() =>
  (..._request: A): Promise<R> =>
    Promise.reject(new Error('הפעולה עדיין לא נבנתה'));
