import { UserError } from '../core/UserError';
import type { Income } from '../model/Income';
import type { StudentInvoice } from '../model/StudentInvoice';
import type { StudentReceipt } from '../model/StudentReceipt';
import { BrowserSerialPort, type SerialPort } from '../platform/phone/SerialPort';
import { toast } from '../platform/ui/toast';
import { Manager } from './Manager';
import { incomeDocument, studentDocument } from './printing/documents';
import { dailyJournal, type JournalRow } from './printing/journal';
import { toPrinterBytes } from './printing/paper';

/** One of the results that the service names. */
export type PrintResult = 0 | 1 | 2 | 3 | 4 | 5;

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Prints on the small receipt printer, over the serial port of the phone. */
export class BluetoothPrinterManager extends Manager {
  static readonly RESULT_PRINT_COMPLETE = 0;
  /** The machine has no port for a printer. */
  static readonly RESULT_ERR_BUSY_PRINTING = 1;
  static readonly RESULT_ERR_BT_DISABLED = 2;
  static readonly RESULT_ERR_UNPAIRED_PRINTER = 3;
  static readonly RESULT_ERR_HARDWARE_PROBLEM = 4;
  /** None of the printers could be reached. */
  static readonly RESULT_ERR_PRINTER_PAIRED_BUT_OFF = 5;

  port: SerialPort = new BrowserSerialPort();

  /** With `asOriginal`, a document that was printed before is "מקור" once more. Marks nothing as printed. */
  async printStudentDocument(document: StudentInvoice | StudentReceipt, asOriginal = false): Promise<PrintResult> {
    return this.print(await studentDocument(document, asOriginal));
  }

  async printIncome(income: Income, asOriginal = false): Promise<PrintResult> {
    return this.print(await incomeDocument(income, asOriginal));
  }

  /** Needs at least one row, which says the day. */
  async printDailyJournal(rows: readonly JournalRow[]): Promise<PrintResult> {
    return this.print(await dailyJournal(rows));
  }

  /** Prints a text as people read it, on the first printer that can be reached. */
  async print(text: string): Promise<PrintResult> {
    if (!this.port.isOffered) return BluetoothPrinterManager.RESULT_ERR_BUSY_PRINTING;
    if (!(await this.port.isEnabled())) return BluetoothPrinterManager.RESULT_ERR_BT_DISABLED;
    const printers = await this.port.list().catch((cause) => {
      throw new UserError("ארעה בעיה עם חיבור הבלוטות'", { cause });
    });
    if (!printers.length) return BluetoothPrinterManager.RESULT_ERR_UNPAIRED_PRINTER;
    const bytes = toPrinterBytes(text);
    for (const [index, address] of printers.entries()) {
      if (index) toast('מחפש מדפסות נוספות...', 2000);
      if (await this.#connect(address)) return this.#write(bytes);
    }
    return BluetoothPrinterManager.RESULT_ERR_PRINTER_PAIRED_BUT_OFF;
  }

  async #connect(address: string): Promise<boolean> {
    try {
      await this.port.connect(address);
      return true;
    } catch (error) {
      this.logger.error(`Printer ${address} can't be reached`, error);
      return false;
    }
  }

  /** Whatever happens once the printer is connected, the text goes to no other: it could come out twice. */
  async #write(bytes: Uint8Array): Promise<PrintResult> {
    try {
      await pause(500);
      await this.port.write(bytes);
      // What a printer still holds when its connection ends is lost.
      await pause(1000);
      return BluetoothPrinterManager.RESULT_PRINT_COMPLETE;
    } catch (error) {
      this.logger.error('The printer took nothing', error);
      return BluetoothPrinterManager.RESULT_ERR_HARDWARE_PROBLEM;
    } finally {
      await this.port.disconnect().catch((error) => this.logger.error('The printer stays connected', error));
    }
  }
}

export const bluetoothPrinterManager = new BluetoothPrinterManager();
