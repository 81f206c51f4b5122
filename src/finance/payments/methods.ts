/*
 * Ties each way of paying to the class its payments are stored as, the receipt's list that holds
 * them, the fields shown for it and the refusals for fields left empty. PaymentLines walks
 * `methodNames` both to make lines from a receipt and to sort their payments back into the lists,
 * so one entry serves both directions. Fields come from functions, so each call makes new
 * components and reads the banks as they are then.
 */
import { banksManager } from '../../managers/BanksManager';
import { AppPayment } from '../../model/AppPayment';
import { BarterPayment } from '../../model/BarterPayment';
import { CashPayment } from '../../model/CashPayment';
import { ChequePayment } from '../../model/ChequePayment';
import { CreditPayment } from '../../model/CreditPayment';
import { TransferPayment } from '../../model/TransferPayment';
import { create, DateTimePickerField, type Field, NumberField, SelectField, TextField } from '../../platform/ui';

export type Payment = AppPayment | BarterPayment | CashPayment | ChequePayment | CreditPayment | TransferPayment;

export interface Method {
  text: string;
  /**
   * PaymentLines picks the payments of a list by `instanceof` this class. No two methods may share
   * a class or extend one another's, or a payment would land in two lists.
   */
  record: new () => Payment;
  /** Where a receipt keeps its payments of this method. */
  list: 'apppayments' | 'barterpayments' | 'cashpayments' | 'chequepayments' | 'creditpayments' | 'transferpayments';
  /** What the line shows besides its sum, named as the record's fields. */
  fields?: () => Field[];
  /** What a field is refused with while it holds no number above 0. */
  needs?: Readonly<Record<string, string>>;
}

export const number = (name: string, label: string) => create(NumberField, { name, label });
export const text = (name: string, label: string) => create(TextField, { name, label });
/**
 * The default is worked out at each call, so a cheque begins with the moment its field was made,
 * not with the start of the program.
 */
export const day = (name: string, label: string, value = new Date()) =>
  create(DateTimePickerField, { name, label, dateFormat: 'd/m/y', value });

export function bank(): Field {
  const banks = [...banksManager.getAllBanks()].map(({ bankNumber, name }) => ({ text: name, value: bankNumber }));
  // The empty choice with 0 comes first, so a payment can be without a bank; no `needs` below
  // names `bankId`.
  return create(SelectField<number>, { name: 'bankId', label: 'בנק', options: [{ text: '', value: 0 }, ...banks] });
}

/** The ways to pay, in the order in which they are offered. */
export const methods = {
  cash: { text: 'מזומן', record: CashPayment, list: 'cashpayments' },
  cheque: {
    text: 'שיק',
    record: ChequePayment,
    list: 'chequepayments',
    fields: () => [
      bank(),
      number('branch', 'סניף'),
      number('account', 'חשבון'),
      number('number', 'מספר שיק'),
      day('redemption', 'תאריך פרעון'),
    ],
    needs: {
      branch: 'לא הוקש סניף בנק עבור השיק',
      account: 'לא הוקש מספר חשבון בנק עבור השיק',
      number: 'לא הוקש מספר שיק',
    },
  },
  credit: {
    text: 'אשראי',
    record: CreditPayment,
    list: 'creditpayments',
    fields: () => [number('confirmationNumber', 'מספר אישור'), text('confirmingPerson', 'שם מאשר')],
  },
  transfer: {
    text: 'העברה',
    record: TransferPayment,
    list: 'transferpayments',
    fields: () => [bank(), number('branch', 'סניף'), number('confirmation', 'אסמכתא')],
    needs: { branch: 'לא הוקש מספר סניף עבור ההעברה', confirmation: 'לא הוקשה אסמכתא עבור ההעברה' },
  },
  app: {
    text: 'אפליקציה',
    record: AppPayment,
    list: 'apppayments',
    fields: () => [
      number('account', 'לחשבון'),
      number('confirmationNumber', 'מספר אישור'),
      text('reference', 'אסמכתא'),
      text('applicationName', 'אפליקציה'),
    ],
  },
  barter: { text: 'ברטר', record: BarterPayment, list: 'barterpayments' },
} as const satisfies Record<string, Method>;

export type MethodName = keyof typeof methods;
/**
 * Keys keep the order above. PaymentLines adds stored payments method by method, so a cheque
 * entered before cash comes back after it.
 */
export const methodNames = Object.keys(methods) as MethodName[];
export type Methods = Readonly<Record<MethodName, Method>>;
/**
 * Widened to Method, so that `fields` and `needs` can be read for a name known only at run time,
 * though cash has neither.
 */
export const methodOf = (name: MethodName): Method => methods[name];
