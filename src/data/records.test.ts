/*
 * Runs record loading and saving against an SQLite database in memory, with four small classes
 * whose tables hold a few rows each. Every test starts from the same rows, so the expected ids and
 * names can be worked out from the inserts in `beforeEach`. The loading tests check which records
 * a configuration yields and how children are attached. The saving tests mostly read the table
 * back with plain SQL, so they see what was written and not just what the record believes.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { RecordStore } from '../platform/RecordStore';
import { Connection } from '../platform/sqlite/Connection';
import { belongsTo, hasMany, hasOne } from './associations';
import { int, presenceOf, text } from './fields';
import type { LoadConfig } from './loadConfig';
import { record } from './Model';
import { loadRecord, loadRecords } from './records';

class Town extends record('Town', 'towns', { name: text(), isDeleted: int() }) {}

/**
 * Of the four owners inserted below, Noa has NULL in `isDeleted` and still counts as present,
 * because the filter is `IS NOT 1`. Old has 1 and is left out.
 */
class Owner extends record('Owner', 'owners', { name: text(), townId: int(), isDeleted: int() }) {
  /**
   * Load configurations name the children by the key `pet`, while the records carry them as
   * `pets`. Mixing up the two raises the "no association" error in a load.
   */
  static readonly associations = {
    town: belongsTo(() => Town, 'townId'),
    pet: hasMany(() => Pet, 'ownerId', { property: 'pets' }),
  };
  /**
   * `declare` emits no class field. A real one could become an own property of each record and
   * hide the accessor that `linksOf` defines on the prototype.
   */
  declare town?: Town;
  declare pets: RecordStore<Pet>;
}

/**
 * Without an `isDeleted` field, no deletion filter is added where this class is loaded or joined.
 */
class Tag extends record('Tag', 'tags', { code: text('none') }) {}

/**
 * The fields cover the special cases: `photo` stays out of ordinary loads, `hasPhoto` is computed
 * from it, `visits` is read but not saved, and `active` starts as 1 in a new record.
 */
class Pet extends record('Pet', 'pets', {
  name: text(),
  ownerId: int(),
  tagId: int(),
  photo: text('', { heavy: true }),
  hasPhoto: presenceOf('photo'),
  visits: int(0, { readonly: true }),
  active: int(1),
}) {
  static readonly associations = { owner: belongsTo(() => Owner, 'ownerId'), tag: hasOne(() => Tag, 'tagId') };
  declare owner?: Owner;
  declare tag?: Tag;
}

let sql: Connection;
beforeAll(async () => {
  sql = (await Connection.open('records', { storage: 'memory' })).connection;
});
afterAll(() => sql.terminate());
// The restart has to leave an empty database, or the CREATE TABLE statements would fail. Row ids
// count from 1 in insert order, so Rex is 1, Tom 2 and Kit 3. Dan's town is the deleted one and
// Eli's `townId` 0 matches no row.
beforeEach(async () => {
  await sql.restart();
  await sql.run([
    'CREATE TABLE towns (name TEXT, isDeleted INTEGER)',
    'CREATE TABLE owners (name TEXT, townId INTEGER, isDeleted INTEGER)',
    'CREATE TABLE tags (code TEXT)',
    'CREATE TABLE pets (name TEXT, ownerId INTEGER, tagId INTEGER, photo TEXT, visits INTEGER, active INTEGER)',
    "INSERT INTO towns VALUES ('Arad', 0), ('Gone', 1)",
    "INSERT INTO owners VALUES ('Noa', 1, NULL), ('Dan', 2, 0), ('Eli', 0, 0), ('Old', 1, 1)",
    "INSERT INTO tags VALUES ('T1')",
    "INSERT INTO pets VALUES ('Rex', 1, 1, 'big', 4, 1), ('Tom', 2, 0, 'big', 0, 1), ('Kit', 1, 0, NULL, NULL, 0)",
  ]);
});
/**
 * Joins the names in the order of the records, so a comparison checks the order as well as the
 * selection.
 */
const names = (records: Iterable<{ name: string }>) => [...records].map(({ name }) => name).join(' ');

describe('loading', () => {
  // In the "condition below" case, `IS NOT 'Haifa'` would also hold for the NULLs of a missing
  // town, so only the added presence check drops Dan and Eli. The ten thousand ids travel as one
  // JSON value, not as that many parameters. `%` finds nothing because it is escaped and no name
  // contains it.
  test.each<[string, LoadConfig<typeof Owner>, string]>([
    ['everything but what is deleted', {}, 'Noa Dan Eli'],
    ['only owners with what is associated', { associations: { town: {} } }, 'Noa'],
    ['all owners where it is optional', { associations: { town: { optional: true } } }, 'Noa Dan Eli'],
    [
      'a condition below keeps its owners only',
      { associations: { town: { optional: true, fields: { conditions: { name: { not: 'Haifa' } } } } } },
      'Noa',
    ],
    [
      'ten thousand ids',
      { fields: { conditions: { id: { containedIn: [...Array(10_000).keys()].slice(2) } } } },
      'Dan Eli',
    ],
    ['an empty list', { fields: { conditions: { id: { containedIn: [] } } } }, ''],
    ['no value of a list', { fields: { conditions: { name: { not: ['Noa', 'Eli'] } } } }, 'Dan'],
    ['groups', { fields: { conditions: { or: [{ name: { like: 'no' } }, { townId: { larger: 1 } }] } } }, 'Noa Dan'],
    ['text with signs of its own', { fields: { conditions: { name: { like: '%' } } } }, ''],
    ['in order', { fields: { order: [{ townId: 'desc' }, { name: 'ASC' }] } }, 'Dan Noa Eli'],
  ])('%s', async (_, config, expected) => {
    expect(names(await loadRecords(sql, Owner, config))).toBe(expected);
  });

  // Tom's owner Dan exists, but Dan's town is deleted and was not marked optional. Dan therefore
  // counts as incomplete and is not attached, while Tom himself stays because his owner is
  // optional.
  test('a missing record below an optional one leaves the owner', async () => {
    const pets = await loadRecords(sql, Pet, {
      associations: { owner: { optional: true, associations: { town: {} } } },
    });
    expect([...pets].map((pet) => [pet.name, pet.owner?.name, pet.owner?.town?.name])).toEqual([
      ['Rex', 'Noa', 'Arad'],
      ['Tom', undefined, undefined],
      ['Kit', 'Noa', 'Arad'],
    ]);
  });

  test('children of all owners come with one statement, at any depth', async () => {
    let statements = 0;
    // `query` is the one method of the connection that a load uses here, so this stand-alone
    // object is enough.
    const counting = {
      query(...args: Parameters<typeof sql.query>) {
        statements++;
        return sql.query(...args);
      },
    };
    const pets = await loadRecords(counting as never, Pet, {
      associations: { owner: { associations: { pet: { fields: { order: { name: 'asc' } } } } } },
    });
    // One statement reads the pets with their joined owners. The second reads the pets of owners 1
    // and 2 together.
    expect(statements).toBe(2);
    expect(names(pets.getAt(0)!.owner!.pets)).toBe('Kit Rex');
  });

  // The type allows several fields in one order object, so this mistake is caught when the
  // statement is built, not by the compiler.
  test('a configuration serves again, and two orders in one object are refused', async () => {
    const config = { associations: { pet: {} } };
    const before = JSON.stringify(config);
    await loadRecord(sql, Owner, 1, config);
    expect(JSON.stringify(config)).toBe(before);
    await expect(loadRecords(sql, Owner, { fields: { order: { name: 'asc', id: 'asc' } } })).rejects.toThrow(
      /one field/,
    );
  });

  // Fetching merges into the store that the owner already holds. After the rows are deleted, all
  // three children remain, since a child without a stored row is kept.
  test('children that were added first stand behind the stored ones', async () => {
    const owner = (await loadRecord(sql, Owner, 1))!;
    const { pets } = owner;
    pets.add(new Pet({ name: 'Neu' }));
    expect(names(await owner.fetch('pets', sql))).toBe('Rex Kit Neu');
    await sql.query('DELETE FROM pets');
    expect(await owner.fetch('pets', sql)).toBe(pets);
    expect(pets.getCount()).toBe(3);
  });

  test('misspelt configurations do not compile', async () => {
    const wrong: LoadConfig<typeof Pet>[] = [
      // @ts-expect-error no such association
      { associations: { owners: {} } },
      // @ts-expect-error no such field
      { fields: { conditions: { nam: { equals: 1 } } } },
      // @ts-expect-error no such operator
      { associations: { owner: { fields: { conditions: { name: { is: 'x' } } } } } },
    ];
    await expect(loadRecords(sql, Pet, wrong[0])).rejects.toThrow('Pet has no association "owners"');
    await expect(loadRecords(sql, Pet, wrong[1])).rejects.toThrow('Pet has no column "nam"');
  });
});

describe('saving', () => {
  // Two towns are stored, so the new one gets id 3. After the DELETE the update touches no row,
  // and the save falls back to an insert that writes the name although it had not changed.
  test('a new record gets its row, then keeps it; one whose row is gone gets another', async () => {
    const town = await new Town({ name: "O'Town" }).save(sql);
    expect([town.id, town.phantom]).toEqual([3, false]);
    town.name = 'Other';
    await town.save(sql);
    expect((await loadRecord(sql, Town, 3))?.name).toBe('Other');
    await sql.query('DELETE FROM towns');
    await town.save(sql);
    expect((await sql.query('SELECT rowid, name FROM towns')).rows).toEqual([[town.id, 'Other']]);
  });

  // The outside update flips `active` to 0 for Rex and 1 for Kit, and sets `visits` to 9. Rex's
  // save must not put his loaded 1 back, and neither save may touch `visits` or the unloaded
  // photo.
  test('leaves alone what was not loaded, what triggers keep, and what others have changed meanwhile', async () => {
    const rex = (await loadRecord(sql, Pet, 1))!;
    const kit = (await loadRecord(sql, Pet, 3))!;
    expect([rex.photo, rex.hasPhoto, kit.hasPhoto]).toEqual([undefined, 1, 0]);
    await sql.run(['UPDATE pets SET visits = 9, active = 1 - active']);
    rex.name = 'Max';
    kit.active = 1;
    await rex.save(sql);
    await kit.save(sql);
    expect((await sql.query('SELECT name, photo, visits, active FROM pets WHERE ownerId = 1')).rows).toEqual([
      ['Max', 'big', 9, 0],
      ['Kit', null, 9, 1],
    ]);
    expect(await rex.fetch('photo', sql)).toBe('big');
  });

  // The second save inside the transaction finds nothing changed any more. Undoing both must still
  // bring back the change that the first one wrote, or the last save would leave 0 in the row.
  test('a change that was undone is written by the next save', async () => {
    const kit = (await loadRecord(sql, Pet, 3))!;
    kit.active = 1;
    const failing = sql.transaction(async (inside) => {
      await kit.save(inside);
      await kit.save(inside);
      throw new Error('no');
    });
    await expect(failing).rejects.toThrow('no');
    await kit.save(sql);
    expect((await sql.query('SELECT active FROM pets WHERE rowid = 3')).rows).toEqual([[1]]);
  });

  // `active` is set back to 0 after the save has taken its values but before it has finished. It
  // must count as a change against the 1 being written, not against the 0 that was loaded.
  test('what is changed back while a save is under way is written by the next one', async () => {
    const kit = (await loadRecord(sql, Pet, 3))!;
    kit.active = 1;
    const first = kit.save(sql);
    kit.active = 0;
    await Promise.all([first, kit.save(sql)]);
    expect((await sql.query('SELECT active FROM pets WHERE rowid = 3')).rows).toEqual([[0]]);
    kit.active = 1;
    const second = kit.save(sql);
    kit.active = 0;
    await second;
    await kit.save(sql);
    expect((await sql.query('SELECT active FROM pets WHERE rowid = 3')).rows).toEqual([[0]]);
  });

  // Kit was loaded with `active` 0. Without `learn`, setting 0 would look like no change and the
  // row would keep its 1.
  test('what the record learnt of its row can be changed back', async () => {
    const kit = (await loadRecord(sql, Pet, 3))!;
    await sql.run(['UPDATE pets SET active = 1 WHERE rowid = 3']);
    kit.learn({ active: 1 });
    kit.active = 0;
    await kit.save(sql);
    expect((await sql.query('SELECT active FROM pets WHERE rowid = 3')).rows).toEqual([[0]]);
  });

  test('owned records go first, all or none', async () => {
    const pet = new Pet({ name: 'New' });
    pet.tag = new Tag({ code: 'T2' });
    await pet.saveIncludingHasOneAssociations(sql);
    expect([pet.id, pet.tagId, pet.tag?.id]).toEqual([4, 2, 2]);

    const other = new Pet();
    other.tag = new Tag();
    // Here the tag is saved by itself first, and the plain save of the pet then takes over its id,
    // 3, as `tagId`.
    const tag = await other.tag.save(sql);
    await other.save(sql);
    expect([other.tagId, other.tag]).toEqual([3, tag]);

    await sql.query('DROP TABLE pets');
    const lost = new Pet();
    lost.tag = new Tag({ code: 'T3' });
    await expect(lost.saveIncludingHasOneAssociations(sql)).rejects.toThrow(/pets/);
    // T1, T2 and the tag with the default code remain. T3 was inserted before the pet's insert
    // failed, and went with the transaction.
    expect((await sql.query('SELECT count(*) FROM tags')).rows).toEqual([[3]]);
  });
});

// Setting `tagId` to 0 lets go of the tag held under the old key. Loading all associations leads
// from the owner to its pets and back, and must end at the same owner object, not at a second
// copy.
test('associations follow their foreign keys, and serialise under their names', async () => {
  const rex = (await loadRecord(sql, Pet, 1, { associations: { tag: {} } }))!;
  expect(rex.getAssociatedData()).toEqual({ Tag: { id: 1, code: 'T1' } });
  rex.tagId = 0;
  expect(rex.tag).toBeUndefined();
  const owner = (await rex.fetch('owner', sql))!;
  await owner.loadAssociations(sql);
  expect(owner.pets.getAt(0)?.owner).toBe(owner);
});
