import { expect, onTestFinished, test } from 'vitest';
import { useOwnVendor } from '../../../test/vendor';
import { Connection } from '../../platform/sqlite/Connection';
import { database } from '../Database';

const STATE = `
  SELECT studentFiles.rowid, active, readonly_doesHavePassedInternalTest, json_group_array(price)
  FROM studentFiles JOIN studentEntries ON studentFileId = studentFiles.rowid GROUP BY studentFiles.rowid`;

test('the school behind 1234 is as the triggers and the agreements would have left it', async () => {
  useOwnVendor();
  const { connection } = await Connection.open('small school', { storage: 'memory' });
  database.connect(connection);
  onTestFinished(() => {
    database.connect(undefined);
    connection.terminate();
  });
  await database.importDataFromServer('1234', () => {});
  const imported = (await database.query(STATE)).rows;
  expect(imported).not.toEqual([]);

  // Every result is given and every price found anew.
  await connection.run([
    'UPDATE studentFiles SET active = 1',
    'CREATE TEMP TABLE results AS SELECT rowid AS testId, passed FROM tests',
    'UPDATE tests SET passed = 2',
    'UPDATE tests SET passed = (SELECT passed FROM results WHERE testId = tests.rowid)',
  ]);
  for (const [fileId] of imported) await database.retroactiveCalculatureForStudentFileId(Number(fileId));
  expect((await database.query(STATE)).rows).toEqual(imported);
});
