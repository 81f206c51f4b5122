import { files } from '../platform/phone/files';
import { exchange, RequestError } from './http';

const TIME_OUT = 120_000;
/** Within its first bytes every such document says so. */
const MARK = '%PDF-';
const HEAD = 1024;

/** Fetches a document and keeps it under a name. What else may come, such as a page to sign in on, is refused. */
export async function downloadPdf(address: string, name: string): Promise<Blob> {
  const received = await exchange(name, address, { timeout: TIME_OUT }, (response) => response.blob());
  if (!(await received.slice(0, HEAD).text()).includes(MARK)) throw new RequestError(name, 'unreadable');
  const file = new Blob([received], { type: 'application/pdf' });
  await files.keep(name, file);
  return file;
}
