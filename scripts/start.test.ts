/*
 * Checks two parts of the start script against real files in a temporary folder: what prepareData
 * keeps, puts aside or discards between starts, and what the site server answers over a real
 * connection. Each test gets a new folder, removed afterwards, so no state passes from one test to
 * the next.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { lockFolder } from '../local-backend/server/folderLock.ts';
import { prepareData } from './sampleBackend.ts';
import { createSiteServer } from './siteServer.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'start-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Creates the parent folders too, so a test can name a nested file directly.
 */
const put = (path: string, text: string) => {
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), text);
};

describe('data between starts', () => {
  const prepare = (fresh = false) => prepareData(folder, fresh, vi.fn());
  // One file plays the part of the database: the tests only look at whether it survives, moves or
  // disappears.
  const work = () => put('postgres/PG_VERSION', '17');

  test('stays as it is, and is put aside when it was made with another schema', () => {
    const { markFilled } = prepare();
    work();
    markFilled();
    prepare();
    expect(existsSync(join(folder, 'postgres/PG_VERSION'))).toBe(true);

    // Overwrites the recorded schema mark so that it no longer matches; the next prepare then
    // moves the old data under anterior/ instead of deleting it.
    put('schema.sha256', 'another');
    prepare();
    expect(existsSync(join(folder, 'postgres'))).toBe(false);
    expect(readFileSync(join(folder, 'anterior/postgres/PG_VERSION'), 'utf8')).toBe('17');
  });

  test('is made anew when its first filling broke off, or on request', () => {
    const { markFilled } = prepare();
    work();
    // markFilled has not been called yet, so this second start takes the folder for half filled
    // and removes it.
    prepare();
    expect(existsSync(join(folder, 'postgres'))).toBe(false);
    markFilled();
    work();
    prepare(true);
    expect(existsSync(join(folder, 'postgres'))).toBe(false);
    // A requested fresh start discards the data; unlike a changed schema, it leaves no copy in
    // anterior/.
    expect(existsSync(join(folder, 'anterior'))).toBe(false);
  });

  test('belongs to one start at a time; the mark of a killed one does not count', () => {
    const release = lockFolder(join(folder, 'postgres'));
    // Even a fresh start has to respect the lock, or it would delete data in use.
    expect(() => prepare(true)).toThrow('já estão em uso');
    release();
    // A process number far above what systems usually hand out, so the mark points to no running
    // process.
    put('postgres.pid', '999999999');
    expect(() => prepare()).not.toThrow();
  });
});

test('the site answers addresses of the app with its page, and only real files else', async () => {
  put('secret.txt', 'secret');
  put('site/index.html', 'page');
  put('site/sw.js', 'worker');
  put('site/assets/a-1.js', 'script');
  // Port 0 lets the system pick a free one; the real number is only known once the server listens,
  // hence the wait before get is used.
  const server = createSiteServer(join(folder, 'site')).listen(0, '127.0.0.1');
  await new Promise((done) => server.once('listening', done));
  const get = async (path: string) => {
    const answer = await fetch(`http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`);
    // Status, body and caching go into one string, so each expectation checks all three together.
    return `${answer.status} ${await answer.text()} ${answer.headers.get('cache-control')}`;
  };
  expect(await get('/pedidos/12?aba=itens')).toBe('200 page no-store');
  expect(await get('/sw.js')).toBe('200 worker no-store');
  expect(await get('/assets/a-1.js')).toBe('200 script public, max-age=31536000, immutable');
  expect(await get('/assets/a-0.js')).toBe('404 404 no-store');
  // The slash is encoded because fetch would resolve a plain "/../" itself and the server would
  // never see it.
  expect(await get('/..%2fsecret.txt')).toBe('400 400 no-store');
  await new Promise((done) => server.close(done));
});
