import { runInNewContext } from 'node:vm';
import { expect, it } from 'vitest';
import type { ClientConfig } from '#common/config/clientConfig.ts';
import { writeConfigScript } from './configScript.ts';

const PUBLIC = { url: 'https://boards.test', filesUrl: 'https://files.test' };

function configure(address: string, origins: { url?: string; filesUrl?: string }): ClientConfig {
  const window: { __clientconf?: ClientConfig } = {};
  const script = writeConfigScript({
    url: undefined,
    filesUrl: undefined,
    ...origins,
    filesPort: 4871,
    pushKey: '</',
    hasMailServer: false,
    hasOutbox: true,
  });
  expect(script).not.toContain('</');
  runInNewContext(script, { window, location: new URL(address) });
  return window.__clientconf as ClientConfig;
}

it.each([
  ['http://127.0.0.1:4870', {}, 'http://127.0.0.1:4871', 'http://127.0.0.1:4870'],
  ['http://studio:4870', PUBLIC, 'http://studio:4871', PUBLIC.url],
  ['https://boards.test', PUBLIC, PUBLIC.filesUrl, PUBLIC.url],
  ['https://other.test', PUBLIC, PUBLIC.filesUrl, PUBLIC.url],
])('lets a page at %s call its own address', (origin, origins, filesOrigin, sharedOrigin) => {
  const config = configure(`${origin}/1Wa2bc0000010a`, origins);
  expect([config.apiRoot, config.collaboration.url]).toEqual([origin, `${origin}/collaboration`]);
  expect([config.aws.s3MediaStorageUrl, config.urlBase]).toEqual([filesOrigin, sharedOrigin]);
});
