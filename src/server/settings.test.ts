/*
 * Reads settings from small made-up environments: a wrong one must be refused by an error that
 * names it, and an empty one must give way to the standard.
 */
import { expect, it } from 'vitest';
import { readSettings } from './settings.ts';

const URLS = { QUORVINE_URL: 'https://boards.test', QUORVINE_FILES_URL: 'https://files.test' };

// Port 4871 alone is wrong because it is the standard of the files port. BOARDS.test:443 is
// boards.test again, as parsing lowers the host and drops the standard port of https, so the two
// addresses would be one.
it.each<[string, NodeJS.ProcessEnv]>([
  ['QUORVINE_PORT', { QUORVINE_PORT: 'hallo' }],
  ['QUORVINE_FILES_PORT', { QUORVINE_FILES_PORT: '70000' }],
  ['QUORVINE_FILES_PORT', { QUORVINE_PORT: '4871' }],
  ['QUORVINE_OUTBOX', { QUORVINE_OUTBOX: 'false' }],
  ['QUORVINE_MAIL', { QUORVINE_MAIL: 'mail.example.com' }],
  ['QUORVINE_FILES_URL', { QUORVINE_URL: URLS.QUORVINE_URL }],
  ['QUORVINE_URL', { QUORVINE_FILES_URL: URLS.QUORVINE_FILES_URL }],
  ['QUORVINE_URL', { ...URLS, QUORVINE_URL: 'boards.test' }],
  ['QUORVINE_URL', { ...URLS, QUORVINE_URL: 'https://boards.test/quorvine' }],
  ['QUORVINE_FILES_URL', { ...URLS, QUORVINE_FILES_URL: 'https://BOARDS.test:443/' }],
  ['QUORVINE_FILES_URL must', { ...URLS, QUORVINE_FILES_URL: 'http://files.test' }],
])('refuses a wrong %s by its name: %j', (name, env) => {
  expect(() => readSettings(env)).toThrow(name);
});

it('takes an empty setting for none, and an address with its closing slash', () => {
  const env = { QUORVINE_HOST: '', QUORVINE_PORT: '', ...URLS, QUORVINE_URL: 'https://boards.test/' };
  expect(readSettings(env)).toMatchObject({ host: '127.0.0.1', port: 4870, url: URLS.QUORVINE_URL });
});
