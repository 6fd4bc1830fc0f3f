import { afterEach, beforeEach, describe, expect, vi } from 'vitest';
import type { UsersActivityResponse } from '#common/api/usersApi.ts';
import { USER_IDLE_TIME } from '#common/users/userConstants.ts';
import { it, move, onCanvas } from '#server/testing/sharedBoard.ts';
import type { Session } from '../sessions/sessionStore.ts';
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

describe('what the service knows of the windows that a person has open', () => {
  const announced: string[] = [];
  const openRegistry = () =>
    createPresenceRegistry(
      (channels, { type }) => announced.push(`${type} ${channels}`),
      () => false,
    );
  const [first, second, third] = [1, 2, 3].map(() => ({ userId: 'ann' }) as Session);

  beforeEach(() => {
    announced.length = 0;
    vi.useFakeTimers();
  });
  afterEach(() => void vi.useRealTimers());

  it('announces the first connection, and the last one only when it has been gone for a while', () => {
    const presence = openRegistry();
    presence.connect(first);
    presence.navigate(first, 'board');
    presence.select(first, new Map([['oak', 'board']]));
    for (const [former, next] of [
      [first, second],
      [second, third],
    ]) {
      presence.disconnect(former);
      vi.advanceTimersByTime(4000);
      presence.connect(next);
      presence.select(next, new Map([['oak', 'board']]));
    }
    vi.advanceTimersByTime(60_000);
    expect(announced).toEqual(['USER_CONNECT ann']);

    presence.disconnect(third);
    vi.advanceTimersByTime(5000);
    expect(announced).toEqual(['USER_CONNECT ann', 'USER_DISCONNECT ann,board-LIVE']);
  });

  it('keeps apart where the person is in each of them, what is in hand there, and for how long', () => {
    const presence = openRegistry();
    const visit = (window: Session, boardId: string, id: string) => {
      presence.connect(window);
      presence.navigate(window, boardId);
      presence.select(window, new Map([[id, boardId]]));
    };
    const listIds = () => presence.listInHand().map(({ id }) => id);
    visit(first, 'garden', 'oak');
    visit(second, 'shed', 'spade');
    expect(listIds()).toEqual(['oak', 'spade']);
    expect(['garden', 'shed'].map(presence.getViewerIds)).toEqual([['ann'], ['ann']]);
    expect(presence.get('ann').currentBoardId).toBe('shed');

    vi.advanceTimersByTime(USER_IDLE_TIME);
    presence.touch(first);
    expect(listIds()).toEqual(['oak']);
    presence.touch(second);
    presence.disconnect(first);
    expect(listIds()).toEqual(['oak', 'spade']);
    vi.advanceTimersByTime(5000);
    expect(listIds()).toEqual(['spade']);
    expect(announced, 'the person is still there, but without the oak').toEqual([
      'USER_CONNECT ann',
      'ELEMENTS_DESELECTED garden-LIVE',
    ]);
  });
});

it.for(['ELEMENTS_DESELECTED', 'ELEMENTS_DESELECT_ALL'])(
  'tells by %s also those on the board where the element lies by then',
  async (type, { scene }) => {
    const { ann, bob, boardId, secretId: id } = scene;
    await ann.send({ type: 'ELEMENTS_SELECTED', ids: [id] });
    await ann.send(move(id, onCanvas(boardId)));
    await bob.take();
    await ann.send({ type, ids: [id] });
    expect(await bob.take()).toMatchObject([{ type, ids: [id] }]);
  },
);

it('does not tell that somebody lets go of what that person has in hand in another window', async ({ scene }) => {
  const { ann, annElsewhere, bob, boardId, homeId, noteId, seed } = scene;
  const otherId = seed.add('CARD', boardId);
  await ann.send({ type: 'ELEMENTS_SELECTED', ids: [noteId] });
  await annElsewhere.send({ type: 'ELEMENTS_SELECTED', ids: [noteId, otherId] });
  await bob.take();

  await annElsewhere.send({ type: 'ELEMENTS_DESELECTED', ids: [noteId] });
  await annElsewhere.send({ type: 'ELEMENTS_DESELECT_ALL' });
  await annElsewhere.send({ type: 'USER_NAVIGATE', newBoardId: boardId, previousBoardId: homeId });
  await ann.send({ type: 'USER_NAVIGATE', newBoardId: boardId, previousBoardId: homeId });
  expect(await bob.take()).toMatchObject([{ ids: [otherId] }, { ids: [] }, { ids: [noteId] }]);
});

it("takes nothing from under somebody's hands who has selected something else in a second window", async ({
  scene,
}) => {
  const { ann, annElsewhere, bob, boardId, homeId, noteId, secretId, seed, stored } = scene;
  const id = seed.add('CARD', bob.homeId);
  const moveTo = (parentId: string) => ({ ...move(id, onCanvas(parentId)), step: 1, user: { clientId: 'window' } });
  await bob.send(moveTo(boardId));
  await ann.send({ type: 'ELEMENTS_SELECTED', ids: [id] });
  await annElsewhere.send({ type: 'ELEMENTS_SELECTED', ids: [noteId] });
  await annElsewhere.send({ type: 'USER_NAVIGATE', newBoardId: homeId });
  await annElsewhere.send({ type: 'ELEMENTS_SELECTED', ids: [secretId] });
  expect(await bob.send({ ...moveTo(bob.homeId), isReplay: true })).toMatchObject({ inUseIds: [id] });
  expect(stored(id)?.location?.parentId).toBe(boardId);
});
