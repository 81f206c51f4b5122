import type { TaskText } from './taskDescriptions';

/** How to do the car's tasks, under their row ids; other licences' tasks of the same name share the text. */
export const taskTexts: Readonly<Record<number, TaskText>> = {};
