import type { Model } from '../data/Model';
import { alert, confirm } from '../platform/ui/messageBox';
import { run } from './run';

/** A title alone, or with a message below it. */
type Words = string | { title: string; message: string };

export interface Deletion {
  /** What is said of a record that has to stay: something refers to it, or it isn't stored yet. */
  refusal?: Words;
  /** Whether something refers to it: the service's `isInUse`. */
  isInUse?: (id: number) => boolean | Promise<boolean>;
  /** Asked before; a record that nobody would miss needs none. */
  question?: string | { title: string; message: string };
  delete: (id: number) => unknown;
}

/** Deletes a record if that may be and the user means it. Answers whether it has gone. */
export async function deleteRecord(record: Model, deletion: Deletion): Promise<boolean> {
  const { refusal, isInUse, question } = deletion;
  if (record.phantom || (await isInUse?.(record.id))) {
    if (typeof refusal === 'object') await alert(refusal.title, refusal.message);
    else if (refusal) await alert(refusal);
    return false;
  }
  if (question) {
    const { title, message } = typeof question === 'string' ? { title: '', message: question } : question;
    if (!(await confirm(title, message))) return false;
  }
  return run(() => deletion.delete(record.id));
}
