import { CLEARING_URL } from '../../core/Constants';
import { addressOf } from '../../core/http';
import { settingsManager } from '../../managers/SettingsManager';

/** The school's terminal at the payment gateway; empty where it has none. */
export function getTerminal(): string {
  const terminal = settingsManager.getUserSetting('terminalName');
  return terminal === 'undefined' ? '' : terminal;
}

export const newTransactionId = () => `${crypto.randomUUID()}-${getTerminal()}`;

/** The gateway's page on which a card pays a sum. The gateway expects `cred_type` twice. */
export function clearingAddress(sum: number, guid: string): string {
  const query = new URLSearchParams([
    ['success_url_address', addressOf('reports/transactionSuccessPage.php')],
    ['fail_url_address', addressOf('reports/transactionFailPage.php')],
    ['lang', 'il'],
    ['currency', '1'],
    ['cred_type', '1'],
    ['maxpay', '12'],
    ['cred_type', '8'],
    ['sum', String(sum)],
    ['guid', guid],
  ]);
  return `${CLEARING_URL}/${encodeURIComponent(getTerminal())}/iframenew.php?${query}`;
}
