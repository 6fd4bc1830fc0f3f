import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { ElementsResponse } from '#common/api/elementsApi.ts';
import { startTestService } from '#server/testing/testService.ts';

it('goes on after a new start, and until then nobody sees what is to go', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-chores-'));
  onTestFinished(() => rm(dataDir, { recursive: true, force: true }));
  const former = await startTestService({ dataDir });
  const [ann, bob, eve] = await Promise.all([former.signUp(), former.signUp(), former.signUp()]);
  const { seed, request } = former;
  const readId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31, [bob.userId]: 1 } });
  const noteId = seed.add('CARD', readId, { content: { textContent: 'secret' } });
  const editedId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31, [bob.userId]: 15 } });
  const originalId = seed.add('CARD', editedId, { content: { textContent: 'Plan', hasClones: true } });
  const cloneId = seed.add('CLONE', bob.homeId, { content: { linkTo: originalId } });

  const read = async (origin: typeof request, route: string) =>
    (await origin<ElementsResponse>(route, { token: bob.token })).body;
  const readNote = async () => (await read(request, `elements?ids=${noteId}`)).elements[noteId];
  expect(await readNote()).toMatchObject({ content: { textContent: 'secret' } });

  // As if the service had been stopped before the first portion.
  former.stores.chores.close();
  await request('users/me', { token: ann.token, method: 'DELETE', body: { password: ann.password } });
  await request(`elements/${editedId}/editors/${bob.userId}`, { token: eve.token, method: 'DELETE' });
  expect(former.stores.elements.get(noteId)?.content).toEqual({ textContent: 'secret' });
  expect(await readNote()).not.toHaveProperty('content');
  await former.close();

  const { stores, request: requestAnew, close } = await startTestService({ dataDir });
  onTestFinished(close);
  await vi.waitFor(() => expect(stores.elements.get(readId)?.acl).toEqual({ [bob.userId]: 1 }));
  expect(stores.elements.get(noteId)?.content).toBeUndefined();
  expect(stores.elements.get(cloneId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'Plan' } });
  expect(await read(requestAnew, `elements/boards?ids=${readId}`)).toMatchObject({
    errors: { [readId]: { code: 'BOARD_DELETED' } },
  });
});
