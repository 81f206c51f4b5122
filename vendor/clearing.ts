/*
 * Plays a card payment from the page to its outcome. Each link on the card page carries the
 * payment's identifier, an outcome and the next address to `pay`, which keeps an answer in the
 * party's transactions and sends the browser on. The application then asks for that answer by the
 * same identifier, and gets -1 when none is kept.
 */
import type { Answer, Handler, Party } from './party.ts';
import { toHtml } from './render.ts';

const page = (body: string): Answer => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><html lang="he" dir="rtl"><meta name="viewport" content="width=device-width">
    <style>body{font:1rem system-ui;text-align:center}a{display:block;margin:.75rem;padding:.6rem;background:#e8eef6}</style>${body}`,
});

const transactionsOf = (party: Party) => (party.data.get('transactions') ?? {}) as Record<string, unknown>;

/** The gateway's page: what is tapped takes the place of a card. */
const showCardPage: Handler = ({ query }) => {
  const choices = { שלם: 'paid', 'דחה את הכרטיס': 'declined', 'שלם, והתשובה תאבד': 'lost' };
  const links = Object.entries(choices).map(([text, outcome]) => {
    const { guid = '', success_url_address = '', fail_url_address = '' } = query;
    // A lost answer goes on to the success page just as a paid one does.
    const next = outcome === 'declined' ? fail_url_address : success_url_address;
    // The address is relative, so it stays under the same `clearing/…/` and meets the route of
    // `pay`.
    return `<a href="${toHtml(`pay?${new URLSearchParams({ guid, outcome, next })}`)}">${text}</a>`;
  });
  return page(`<h1>${toHtml(query.sum)} ₪</h1>${links.join('')}`);
};

/** Keeps the answer under the payment's identifier, where the application asks for it. */
const pay: Handler = ({ party, query: { guid = '', outcome, next = '' } }) => {
  const answers: Record<string, object> = {
    paid: { response: '000', transactionConfirmCode: '0012345', lastCreditDigits: '4580' },
    declined: { response: '033', transactionConfirmCode: '', lastCreditDigits: '' },
  };
  // `lost` has no entry here, so nothing is stored and a later question about this payment is
  // answered with -1, unless an earlier answer was kept.
  const answer = answers[outcome ?? ''];
  if (answer) party.data.set('transactions', { ...transactionsOf(party), [guid]: answer });
  return page(`<meta http-equiv="refresh" content="0;url=${toHtml(next)}">`);
};

export const clearingRoutes: [string | RegExp, Handler][] = [
  [/^clearing\/[^/]+\/iframenew\.php$/, showCardPage],
  [/^clearing\/[^/]+\/pay$/, pay],
  ['reports/transactionSuccessPage.php', () => page('<h1>התשלום עבר</h1>')],
  ['reports/transactionFailPage.php', () => page('<h1>התשלום נדחה</h1>')],
  [
    'reports/getTransactionResponseByGuid.php',
    ({ party, query }) => ({ body: JSON.stringify(transactionsOf(party)[query.guid ?? ''] ?? -1) }),
  ],
];
