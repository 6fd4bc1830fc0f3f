/*
 * Checks what an alias takes from its board and when it shows as loading.
 */
import { expect, it } from 'vitest';
import type { ElementContent, QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import {
  asyncResourceFetchError,
  fetchedAsyncResource,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { showLoadingState } from './aliasSelector.ts';
import { getRenderedAliasElement } from './renderedAlias.ts';

/**
 * `content` is spread last, so a row can override the link or the old title.
 */
const alias = (content?: ElementContent) =>
  toElementRecord({ id: 'alias', elementType: 'ALIAS', content: { linkTo: 'pond', originalTitle: 'Old', ...content } });

// The title is the alias's own, then the board's, then `originalTitle`. An empty title of its own
// gives way to "Pond", yet an empty one on the board still beats "Old". A null `secondaryColor` on
// the alias holds against the board's RED, while a null `color` does not.
it.each([
  [{}, undefined, { title: 'Old' }],
  [{ title: '' }, { title: 'Pond' }, { title: 'Pond' }],
  [{}, { title: '' }, { title: '' }],
  [{ title: 'Mine' }, { title: 'Pond', secondaryColor: 'RED' }, { title: 'Mine', secondaryColor: 'RED' }],
  [
    { secondaryColor: null, color: null },
    { secondaryColor: 'RED', color: 'RED' },
    { secondaryColor: null, color: 'RED' },
  ],
])('an alias with %j of a board with %j shows %j', (own, content, expected) => {
  expect(getContent(getRenderedAliasElement(alias(own), content && { content }))).toMatchObject(expected);
});

// The board is locked and has a reaction, but just its title reaches the alias.
it('leaves the lock and the reactions of a tile to the tile', () => {
  const board = { content: { title: 'Pond', locked: true, reactions: [{ emojiCode: '1F44D', userId: 'ada' }] } };
  const content = getContent(getRenderedAliasElement(alias(), board));
  expect([content?.title, content?.locked, content?.reactions]).toEqual(['Pond', undefined, undefined]);
});

const failure = (code: string) => asyncResourceFetchError('boards', [{ id: 'pond', code }], 1, ['pond']);
const pond: Partial<QVElement> = { id: 'pond', elementType: 'BOARD', content: {} };

// Waiting goes on after a connection failure, as the board may still arrive. It ends when the
// board is refused, and also when the fetch is recorded as done but the store holds no such board.
it.each([
  ['not loaded', [], undefined, true],
  ['loaded', [pond], undefined, false],
  ['out of reach for now', [], failure('ECONNABORTED'), true],
  ['refused', [], failure('BOARD_DELETED'), false],
  ['deleted after it was loaded', [], fetchedAsyncResource('boards', ['pond']), false],
])('the alias of a board that is %s', (_, elements, action, isLoading) => {
  const store = createBoardStore(...elements);
  if (action) store.dispatch(action);
  expect(showLoadingState(store.getState(), { element: alias() })).toBe(isLoading);
});
