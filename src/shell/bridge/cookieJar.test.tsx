/*
 * Writes rows of cookie texts through the installed jar and compares what document.cookie then
 * reads.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { installCookieJar } from './cookieJar.ts';

beforeAll(() => {
  // The jar takes its host name from this at installation.
  vi.stubGlobal('__clientconf', { urlBase: 'https://boards.quorvine.test' });
  installCookieJar();
});
// The jar lives in localStorage, so this empties it.
beforeEach(() => localStorage.clear());

it.each([
  [['a=1', 'b=x=y; Path=/; SameSite=None; Secure'], 'a=1; b=x=y'],
  [['a=1; domain=.quorvine.test', 'a=2; domain=quorvine.test'], 'a=2'],
  [['a=1; domain=vine.test', 'b=2; path=/admin', 'bare'], 'bare'],
  [['a=1', 'a=; expires=Thu, 01 Jan 1970 00:00:00 GMT', 'b=1; max-age=60', 'c=1; max-age=0'], 'b=1'],
])('after %j reads %j', (texts, expected) => {
  for (const cookie of texts) Object.assign(document, { cookie });
  expect(document.cookie).toBe(expected);
});
