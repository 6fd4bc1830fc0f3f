import { range } from 'es-toolkit';
import { describe, expect, it } from 'vitest';
import { getBoardResource } from '#client/element/board/boardSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import {
  fetchedAsyncResource,
  fetchingAsyncResource,
} from '#client/utils/services/http/asyncResource/asyncResourceActions.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { purgeOldBoards } from './elementPurge.ts';

const on = (boardId: string, id: string, fields?: Partial<QVElement>) => ({
  id,
  location: onCanvas(boardId),
  ...fields,
});

/** The board "old" was viewed first, and then the later ones. */
function purge({ laterBoards = 15, notes = 751, extra = [] as Partial<QVElement>[], laterParentId = 'board' } = {}) {
  const laterIds = range(laterBoards).map((order) => `later${order}`);
  const store = createBoardStore(
    on('board', 'old', { elementType: 'BOARD' }),
    ...laterIds.map((id) => on(laterParentId, id, { elementType: 'BOARD' })),
    ...range(notes).map((order) => on('old', `note${order}`)),
    ...extra,
  );
  for (const [order, newBoardId] of ['old', ...laterIds].entries()) {
    store.dispatch(fetchedAsyncResource('boards', [newBoardId], { data: { completeTime: 5 } }));
    const navigation = userNavigate({ userId: 'ada', newBoardId, previousBoardId: null, persist: false });
    store.dispatch({ ...navigation, timestamp: order + 1 });
  }
  store.dispatch(purgeOldBoards());
  return store;
}

describe('the purge', () => {
  it.each([
    ['the sixteenth board', {}, 'CACHED'],
    ['fifteen boards', { laterBoards: 14 }, 'FETCHED'],
    ['750 elements in all', { notes: 750 - 17 }, 'FETCHED'],
    ['a board above a recent one', { laterParentId: 'old' }, 'FETCHED'],
  ])('with %s', (_name, scene, status) => {
    const store = purge(scene);
    expect(getBoardResource(store.getState(), 'old')?.status).toBe(status);
    expect(Boolean(store.element('note0'))).toBe(status === 'FETCHED');
  });

  it('keeps boards, aliases and the originals of clones', () => {
    const { element } = purge({
      extra: [
        on('old', 'inner', { elementType: 'BOARD' }),
        on('old', 'alias', { elementType: 'ALIAS', content: { linkTo: 'board' } }),
        on('later0', 'clone', { elementType: 'CLONE', content: { linkTo: 'note1' } }),
      ],
    });
    expect(['inner', 'alias', 'note1', 'note2'].filter(element)).toEqual(['inner', 'alias', 'note1']);
  });

  it('has a purged board fetched whole, and not shown meanwhile', () => {
    const store = purge();
    store.dispatch(fetchingAsyncResource('boards', ['old']));
    expect(getBoardResource(store.getState(), 'old')).toMatchObject({ fetched: false, meta: undefined });
  });
});
