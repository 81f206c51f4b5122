/**
 * What became of a wish for a new entry. `entries` are those that are stored by now, in their order. A warning stores
 * nothing more until the user wants to go on:
 *
 *     let creation = await lessonsManager.createNextApplicableEntryForStudent(file, start);
 *     while (creation.status === 'warned' && (await confirm('אזהרה', creation.message))) creation = await creation.proceed();
 */
export type Creation<R> = { entries: R[] } & (
  | { status: 'created' }
  | { status: 'refused'; message: string }
  | { status: 'warned'; message: string; proceed: () => Promise<Creation<R>> }
);
