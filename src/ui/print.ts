import {
  BluetoothPrinterManager,
  bluetoothPrinterManager,
  type PrintResult,
} from '../managers/BluetoothPrinterManager';
import { ask, type Choice } from '../platform/ui/messageBox';
import { texts } from '../platform/ui/texts';
import { run } from './run';

type NextStep = 'again' | 'otherPrinter' | undefined;

const giveUp: Choice<NextStep> = { text: texts.cancel, value: undefined };
const again: Choice<NextStep> = { text: 'נסה שוב', value: 'again', look: 'strong' };
const otherPrinter: Choice<NextStep> = { text: 'מדפסת אחרת', value: 'otherPrinter' };

const {
  RESULT_PRINT_COMPLETE,
  RESULT_ERR_BUSY_PRINTING,
  RESULT_ERR_BT_DISABLED,
  RESULT_ERR_UNPAIRED_PRINTER,
  RESULT_ERR_HARDWARE_PROBLEM,
  RESULT_ERR_PRINTER_PAIRED_BUT_OFF,
} = BluetoothPrinterManager;

/** What the user is told, and what can be done about it. */
const failures: Record<Exclude<PrintResult, typeof RESULT_PRINT_COMPLETE>, [string, ...Choice<NextStep>[]]> = {
  [RESULT_ERR_BUSY_PRINTING]: [
    'הדפדפן הזה אינו מתחבר למדפסת הקבלות. אפשר לפתוח את היישום בכרום, או לשלוח במייל.',
    { text: texts.ok, value: undefined, look: 'strong' },
  ],
  [RESULT_ERR_BT_DISABLED]: ["בלוטות' כבוי", giveUp, again],
  [RESULT_ERR_UNPAIRED_PRINTER]: ['מדפסת לא מוצמדת למכשיר זה', giveUp, again],
  [RESULT_ERR_HARDWARE_PROBLEM]: ['לא ניתן לשלוח למדפסת זו', giveUp, otherPrinter, again],
  [RESULT_ERR_PRINTER_PAIRED_BUT_OFF]: ['לא נמצאה מדפסת', giveUp, otherPrinter, again],
};

/**
 * Prints under the mask, and answers whether that worked. Where it didn't, the user is told why, and may try again: a
 * printer that was off is soon on.
 */
export async function print(work: () => Promise<PrintResult>): Promise<boolean> {
  for (;;) {
    let result: PrintResult | undefined;
    await run(async () => {
      result = await work();
    });
    if (result === undefined) return false;
    if (result === RESULT_PRINT_COMPLETE) return true;
    const [message, ...choices] = failures[result];
    const next = await ask({ title: 'שגיאה', message, choices });
    if (!next || (next === 'otherPrinter' && !(await bluetoothPrinterManager.port.choose()))) return false;
  }
}
