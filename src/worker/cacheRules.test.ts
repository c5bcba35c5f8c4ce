/*
 * Checks the worker's cache rules without a running worker: how a request is classified, which
 * caches a new generation deletes and which answers may be kept as page or as built file.
 */
import { expect, test } from 'vitest';
import { cachesToDelete, isShellAnswer, isVersionedFileAnswer, requestKind } from './cacheRules';

const origin = 'https://app.exemplo.com.br';

test.each([
  ['a page', '/pedidos', { isNavigation: true }, 'navigation'],
  ['a built file', '/assets/index-abc.js', {}, 'versionedFile'],
  ['an icon', '/icon-192.png', {}, 'versionedFile'],
  ['a write', '/assets/x.js', { method: 'POST' }, 'network'],
  ['the backend', 'https://api.exemplo.com.br/rest/v1/pedidos', {}, 'network'],
  ['a sign-in return', '/~oauth/callback', { isNavigation: true }, 'network'],
  ['the version check', '/version.json', {}, 'network'],
  ['the Android package', '/downloads/app.apk', { isNavigation: true }, 'network'],
  ['an image of another kind', '/foto.jpeg', {}, 'network'],
])('%s', (_name, path, facts, expected) => {
  // The facts of a row override the defaults, and a full address keeps its own host instead of the
  // origin. The sign-in and package rows show that being a navigation does not suffice to be
  // treated as a page.
  const request = { method: 'GET', url: new URL(path, origin), isNavigation: false, origin, ...facts };
  expect(requestKind(request)).toBe(expected);
});

test('a new generation deletes only the old caches of this app', () => {
  // The last name belongs to none of the app's caches and must survive, like the current shell.
  const names = ['app-shell-v5', 'app-shell-v6', 'runtime-x', 'html-pages', 'mapa-do-cliente'];
  expect(cachesToDelete(names, ['app-shell-v6'])).toEqual(['app-shell-v5', 'runtime-x', 'html-pages']);
});

test('a page never stands in for a script, nor a script for the page', () => {
  // The charset makes sure that the type is not compared as a whole text.
  const page = new Response('<html>', { headers: { 'content-type': 'text/html; charset=utf-8' } });
  const script = new Response('1', { headers: { 'content-type': 'text/javascript' } });
  expect([isShellAnswer(page), isShellAnswer(script)]).toEqual([true, false]);
  expect([isVersionedFileAnswer(page), isVersionedFileAnswer(script)]).toEqual([false, true]);
});
