import { zipSync } from 'fflate';
import { packBackup } from '../src/managers/packBackup';
import { type Measure, timeOf } from './measure';
import { openSchool } from './school';

/** Packing a ten-year school without holding up the page, over the library alone, which holds it up all the while. */
export async function packingABackup(): Promise<Measure[]> {
  const connection = await openSchool({ years: 10 });
  const file = await connection.export();
  await packBackup(file.subarray(0, 1_000_000));
  const alone = await timeOf(async () => zipSync({ 'backup.db': [file, { level: 6 }] }));
  const packing = await timeOf(() => packBackup(file));
  const note = `${Math.round(file.length / 2 ** 20)} MB in ${Math.round(packing)} ms`;
  return [{ name: 'a backup / packed by the library alone', ratio: packing / alone, limit: 1.5, note }];
}
