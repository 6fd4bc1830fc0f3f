import { expect, it } from 'vitest';
import { DAY } from '#common/utils/timeUtil.ts';
import { startTestService } from '#server/testing/testService.ts';
import { removeUnusedFiles } from './fileCleaner.ts';

it('removes a file a month after its last use, and keeps what a copy, a clone or an undo still needs', async ({
  onTestFinished,
}) => {
  const service = await startTestService();
  onTestFinished(service.close);
  const { seed, stores } = service;
  const { homeId } = await service.signUp();

  const store = (name: string) =>
    stores.storage.add(Buffer.from(name), { filesOrigin: 'http://files.test', name, contentType: 'text/plain' });
  const files = { used: '', erased: '', copied: '', cloned: '', restored: '' };
  const ids = { ...files };
  for (const name of Object.keys(files) as (keyof typeof files)[]) {
    files[name] = await store(name);
    ids[name] = seed.add('FILE', homeId, { content: { file: { url: files[name] } } });
  }
  seed.add('FILE', homeId, { content: { file: { url: files.copied } } });
  seed.add('CLONE', homeId, { content: { linkTo: ids.cloned } });
  for (const name of ['erased', 'copied', 'cloned', 'restored'] as const) seed.move(ids[name], homeId, 'DELETED');

  const getLeft = () => Object.values(files).filter(stores.storage.find).length;
  const start = Date.now();
  await removeUnusedFiles(stores, start);
  await removeUnusedFiles(stores, start + 29 * DAY);
  expect(getLeft()).toBe(5);

  seed.move(ids.restored, homeId);
  await removeUnusedFiles(stores, start + 31 * DAY);
  expect([getLeft(), stores.storage.find(files.erased)]).toEqual([4, undefined]);

  seed.move(ids.restored, homeId, 'DELETED');
  await removeUnusedFiles(stores, start + 32 * DAY);
  expect(getLeft()).toBe(4);
});
