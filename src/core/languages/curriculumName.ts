type Family = 'Stages' | 'Chapters' | 'Tasks';

/**
 * The text of a stage, chapter or task by its row id. A key names all the ids that share its text, each between
 * underscores; the first key that names the id counts.
 */
export function curriculumName<Texts extends object, F extends Family>(texts: Texts, family: F, id: number) {
  type Key = Extract<keyof Texts, `license${F}_${string}`>;
  const key = Object.keys(texts).find((key) => key.startsWith(`license${family}`) && key.includes(`_${id}_`));
  return key === undefined ? undefined : texts[key as Key];
}
