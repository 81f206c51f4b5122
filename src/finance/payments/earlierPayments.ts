import { receiptsManager } from '../../managers/ReceiptsManager';
import type { MethodName } from './methods';

/** Who pays, where how they paid before is worth knowing. */
export interface Payer {
  kind: 'student' | 'client';
  /** 0 for nobody in particular. */
  id: number;
  name: string;
}

const latestOf = {
  student: {
    cheque: (id: number) => receiptsManager.loadDetailsLatestChequePaymentForStudent(id),
    transfer: (id: number) => receiptsManager.loadDetailsLatestTransferPaymentForStudent(id),
    app: (id: number) => receiptsManager.loadDetailsLatestAppPaymentForStudent(id),
  },
  client: {
    cheque: (id: number) => receiptsManager.loadDetailsLatestChequePaymentForClient(id),
    transfer: (id: number) => receiptsManager.loadDetailsLatestTransferPaymentForClient(id),
    app: (id: number) => receiptsManager.loadDetailsLatestAppPaymentForClient(id),
  },
};

/** What a new payment by this method probably shares with the last one, by the names of its fields. */
export async function loadEarlierPayment(method: MethodName, { kind, id }: Payer): Promise<object> {
  if (method !== 'cheque' && method !== 'transfer' && method !== 'app') return {};
  const latest = id ? await latestOf[kind][method](id) : undefined;
  // Applications pay into the school's own account, whoever pays.
  return method === 'app' ? { ...(await receiptsManager.loadDetailsLatestAppPayment()), ...latest } : { ...latest };
}
