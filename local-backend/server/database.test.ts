/*
 * Checks how a database folder is opened, reopened and refused, using real folders on the disk.
 * Each test gets its own temporary home with a one-table schema, and hands the paths to
 * `openDatabase`.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openDatabase } from './database';

let home: string;
let folder: string;
let schema: string;

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'banco-'));
  // Only named here, not created: the first opening has to cope with a folder that does not exist.
  folder = join(home, 'postgres');
  schema = join(home, 'schema');
  mkdirSync(schema);
  writeFileSync(join(schema, '10-notas.sql'), 'create table notas (texto text);');
});
afterEach(() => rmSync(home, { recursive: true, force: true }));

test('data outlives a restart, and only one process at a time may write it', async () => {
  const first = await openDatabase({ folder, schema });
  expect(first.isNew).toBe(true);
  await first.db.exec("insert into notas values ('fica')");
  // The first database is still open at this point; closing it releases the folder for the next
  // opening.
  await expect(openDatabase({ folder, schema })).rejects.toThrow('em uso');
  await first.db.close();

  const second = await openDatabase({ folder, schema });
  expect(second.isNew).toBe(false);
  expect((await second.db.query('select * from notas')).rows).toEqual([{ texto: 'fica' }]);
  await second.db.close();
});

test('a fault in a schema file is named, and the next start begins from nothing', async () => {
  writeFileSync(join(schema, '20-falha.sql'), 'create tabel x ();');
  await expect(openDatabase({ folder, schema })).rejects.toThrow(/20-falha\.sql: syntax error/);
  rmSync(join(schema, '20-falha.sql'));
  const { db, isNew } = await openDatabase({ folder, schema });
  // True although an opening came before: the schema is applied in one transaction, so the fault
  // in the second file also undid the table from the first.
  expect(isNew).toBe(true);
  await db.close();
});

test('damaged data is left as it is, with a message that says what to do', async () => {
  await (await openDatabase({ folder, schema })).db.close();
  const control = join(folder, 'global', 'pg_control');
  // `PG_VERSION` stays, so the folder still passes as a database and the failure comes from
  // opening it.
  writeFileSync(control, 'estragado');
  const files = readdirSync(join(folder, 'base'), { recursive: true }).length;
  await expect(openDatabase({ folder, schema })).rejects.toThrow(/danificados.*Nada foi apagado.*--fresh/s);
  expect(readFileSync(control, 'utf8')).toBe('estragado');
  expect(readdirSync(join(folder, 'base'), { recursive: true })).toHaveLength(files);
});

test('a folder with other things in it is not touched', async () => {
  writeFileSync(join(schema, 'carta.txt'), 'oi');
  const before = readdirSync(schema);
  // The schema folder serves as the foreign one: it has files but no `PG_VERSION`, and is refused
  // before a lock is taken.
  await expect(openDatabase({ folder: schema })).rejects.toThrow('não contém um banco de dados');
  expect(readdirSync(schema)).toEqual(before);
});
