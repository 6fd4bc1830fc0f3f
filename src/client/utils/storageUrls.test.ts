import { expect, it, vi } from 'vitest';
import { toPictureUrl, toTransferUrl } from './storageUrls.ts';

vi.mock('./getClientConfig.ts', () => ({
  getClientConfig: () => ({ apiRoot: 'http://studio:80', aws: { s3MediaStorageUrl: 'http://studio:81' } }),
}));

const PATH = '/storage/stock_pond_400/pond.png';

const THUMB =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVQImWNoaGgAAAMEAYEezv+mAAAAAElFTkSuQmCC';

it.each([
  [`http://127.0.0.1:4871${PATH}`, `http://studio:81${PATH}`],
  ['https://a.test/c.png', 'http://studio:80/api/media/safe?url=https%3A%2F%2Fa.test%2Fc.png'],
  ['/\\a.test/c.png', 'http://studio:80/api/media/safe?url=http%3A%2F%2Fa.test%2Fc.png'],
  ['ht\ntp://a.test/c.png', 'http://studio:80/api/media/safe?url=http%3A%2F%2Fa.test%2Fc.png'],
  ['/img/logo.svg', '/img/logo.svg'],
  ['http://studio:80/img/logo.svg', 'http://studio:80/img/logo.svg'],
  [THUMB, THUMB],
  ['data:image/gif;base64,R0lGODlh2FnYWYAAAP///wAAACwAAAAAAQABAAACAkQBADs=', 'data:,'],
  ['da\nta:image/svg+xml;base64,AA', 'data:,'],
])('loads the picture %s from %s', (stored, loaded) => {
  expect(toPictureUrl(stored)).toBe(loaded);
});

it('sends a file to the address by which this window reaches the service', () => {
  expect(toTransferUrl(`https://files.test${PATH}?signature=a.b`)).toBe(`http://studio:81${PATH}?signature=a.b`);
});
