/*
 * Turns the task texts into HTML once, on import, and offers the result by task name or as ready
 * SQL updates. Texts are written under row ids but looked up by name, so one text reaches every
 * licence with a task of that name.
 */
import { curriculumHebrew } from '../../core/languages/curriculum.he';
import { curriculumName } from '../../core/languages/curriculumName';
import type { BoundStatement } from '../../platform/sqlite/protocol';
import { taskTexts } from './taskTexts.he';

/** How a student does a task. */
export interface TaskText {
  lead?: string;
  steps?: readonly string[];
  groups?: Readonly<Record<string, readonly string[]>>;
}

/**
 * Integer keys come in ascending order, so the lowest id is first in the map. If two ids share a
 * name, the later text replaces the earlier one but keeps its place.
 */
const descriptions = new Map(
  Object.entries(taskTexts).map(([id, text]) => {
    const name = curriculumName(curriculumHebrew, 'Tasks', Number(id)) ?? '';
    return [name, toHtml(text, name)];
  }),
);

/** The description of the task of this name, as HTML; empty when it has none. */
export const taskDescription = (name: string) => descriptions.get(name) ?? '';

/** Gives every task with a known name its description. */
export const describeTasks: readonly BoundStatement[] = Array.from(descriptions, ([name, html]) => ({
  query: 'UPDATE licenseTasks SET descriptionHtml = ? WHERE name = ?',
  values: [html, name],
}));

/**
 * Takes the map's first entry, which fits row 1 only while the lowest id in the texts is 1.
 */
export const describeFirstTask: BoundStatement = {
  query: 'UPDATE licenseTasks SET descriptionHtml = ? WHERE _ROWID_ = 1',
  values: [descriptions.values().next().value ?? ''],
};

function toHtml({ lead, steps, groups }: TaskText, name: string): string {
  const parts = [`<h3 style="text-align:center">${name}</h3>`];
  if (lead) parts.push(`<h4>${lead}</h4>`);
  if (groups) {
    const items = Object.entries(groups).map(([term, details]) => {
      const indented = details.map((detail) => `<dd style="margin-right:1.5em;">- ${detail}</dd>`);
      return `<dt style="text-decoration:underline;">${term}</dt>${indented.join('')}`;
    });
    parts.push(`<dl style="font-size: 1.1em;">${items.join('')}</dl>`);
  }
  if (steps) parts.push(`<ol type="1">${steps.map((step) => `<li>${step}</li>`).join('')}</ol>`);
  return parts.join('');
}
