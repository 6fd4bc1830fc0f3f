import { expect, onTestFinished, vi } from 'vitest';
import type { UsersActivityResponse } from '#common/api/usersApi.ts';
import { it } from '../../../testing/sharedBoard.ts';
import { createPresenceRegistry } from './presenceRegistry.ts';

it('shows contacts where a user is and what is selected, as far as they may read it', async ({ scene }) => {
  const { ann, bob, eve, homeId, boardId, noteId, secretId, request, stores } = scene;
  const seenBy = async (asker: { token: string }) =>
    (await request<UsersActivityResponse>(`users/activity?ids=${ann.userId}`, asker)).body.users[ann.userId];

  await ann.send({ type: 'USER_NAVIGATE', newBoardId: boardId, previousBoardId: homeId, timestamp: 77, persist: true });
  await ann.send({ type: 'ELEMENTS_SELECTED', ids: [noteId, secretId] });
  expect(await bob.take()).toMatchObject([
    { newBoardId: boardId, previousBoardId: null, permission: 31, activity: { isNewBoardShared: true } },
    { ids: [noteId] },
  ]);
  expect(await seenBy(bob)).toMatchObject({ currentBoardId: boardId, selectedElementIds: noteId });
  expect([await seenBy(eve), await eve.take()]).toEqual([undefined, []]);

  await ann.send({ type: 'USER_NAVIGATE', newBoardId: homeId, previousBoardId: boardId });
  expect(await bob.take()).toMatchObject([{ newBoardId: null, previousBoardId: boardId }]);
  expect(await seenBy(bob)).toMatchObject({ currentBoardId: null, selectedElementIds: '' });
  expect(stores.history.getViews(ann.userId)).toMatchObject([{ elementId: boardId, lastView: 77 }]);
});

it("keeps a reader's selection from taking a note out of an editor's hands", async ({ scene }) => {
  const { ann, bob, boardId, noteId, seed } = scene;
  seed.grant(boardId, bob.userId, 1);
  expect(await bob.send({ type: 'ELEMENTS_SELECTED', ids: [noteId] })).toEqual({ status: 200 });
  expect(await ann.take()).toEqual([]);
});

it('announces the first connection, and the last one only when it has been gone for a while', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const announced: string[] = [];
  const presence = createPresenceRegistry(
    (channels, { type }) => announced.push(`${type} ${channels}`),
    () => false,
  );

  presence.connect('ann');
  presence.navigate('ann', 'board');
  presence.disconnect('ann');
  vi.advanceTimersByTime(4000);
  presence.connect('ann');
  presence.connect('ann');
  presence.disconnect('ann');
  vi.advanceTimersByTime(60_000);
  expect(announced).toEqual(['USER_CONNECT ann']);

  presence.disconnect('ann');
  vi.advanceTimersByTime(5000);
  expect(announced).toEqual(['USER_CONNECT ann', 'USER_DISCONNECT ann,board-LIVE']);
});
