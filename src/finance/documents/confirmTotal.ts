import { settingsManager } from '../../managers/SettingsManager';
import { alert, confirm } from '../../platform/ui';

/** The greatest sum of a student's document; none where the user has left it empty. */
const getLimit = () => settingsManager.getUserSetting('studentFinancialDocumentMaxValue') || Number.POSITIVE_INFINITY;

/** Asks whether a new document of that sum is meant. */
export const confirmTotal = (total: number): Promise<boolean> => confirm('אישור', `סה"כ: ${total}₪. האם להמשיך?`);

/** Whether a student's document may have that sum; the user is told where the school's limit forbids it. */
export async function isWithinLimit(total: number): Promise<boolean> {
  const limit = getLimit();
  if (total <= limit || !settingsManager.getUserSetting('stopOnFinancialDocumentIsMaxValue')) return true;
  await alert('שגיאה', `הוקש סכום גבוה מ${limit}₪. לא ניתן לקלוט את התקבול`);
  return false;
}

/** The same question, with a warning above the school's limit. */
export async function confirmTotalBySetting(total: number): Promise<boolean> {
  if (!(await isWithinLimit(total))) return false;
  const limit = getLimit();
  if (total <= limit) return confirmTotal(total);
  return confirm('התראה', `סה"כ: ${total}₪. סכום זה גבוה מ${limit}₪. האם להמשיך?`);
}
