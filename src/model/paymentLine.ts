import { float, int } from '../data/fields';
import { positive } from '../data/validation';

/** What every payment line of a receipt has, whatever its method. */
export const paymentFields = { receiptId: int(), sum: float(), isDeleted: int() };

/** Lines are checked as typed, before those of a credit receipt turn negative. */
export const paymentValidations = [positive('sum', 'סכום לא יכול להיות ריק, שלילי או 0')];
