import { expect, it } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { areCurrentBoardAncestorsFetched } from '../../element/board/boardSelector.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { asyncResourceFetchError } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { breadcrumbSelector } from './breadcrumbSelector.ts';

const board = (id: string, parentId: string, acl = {}) => ({
  id,
  elementType: ElementType.BOARD_TYPE,
  location: onCanvas(parentId),
  acl,
});
const alias = (linkTo: string, parentId: string) => ({
  id: `${linkTo} on ${parentId}`,
  elementType: ElementType.ALIAS_TYPE,
  location: onCanvas(parentId),
  content: { linkTo },
});
const failure = (code: string) => asyncResourceFetchError('boards', [{ id: 'theirs', code }], 1);

const tree = stateAfter(
  setCurrentUser({ _id: 'ann', rootBoardId: 'home' }),
  loadTestElements(
    { ...board('home', '', { ann: 31 }), location: undefined },
    board('work', 'home'),
    { id: 'column', elementType: ElementType.COLUMN_TYPE, location: onCanvas('work') },
    { ...board('plan', 'column'), location: inList('column') },
    alias('plan', 'home'),
    board('shared', 'theirs', { ann: 15 }),
    board('inner', 'shared'),
    alias('shared', 'inner'),
  ),
);
const on = (boardId: string) => applyActions(tree, currentBoardIdSet({ boardId }));

it("follows a board's own place through columns, though an alias is nearer home", () => {
  expect(breadcrumbSelector(on('plan'))).toMatchObject({
    path: ['home', 'work', 'plan'],
    detached: false,
    complete: true,
  });
});

it('is detached on a shared board until an alias leads home, and survives aliases that lead in a circle', () => {
  expect(breadcrumbSelector(on('inner'))).toMatchObject({ path: ['shared', 'inner'], detached: true });
  expect(breadcrumbSelector(applyActions(on('inner'), loadTestElements(alias('shared', 'column'))))).toMatchObject({
    path: ['home', 'work', 'shared', 'inner'],
    fullPath: ['shared', 'inner'],
    detached: false,
  });
});

it.each([
  ['ECONNABORTED', ['theirs']],
  ['BOARD_ACCESS_DENIED', undefined],
])('after %s for the board above, still misses %j', (code, missingElementIds) => {
  const state = applyActions(on('inner'), failure(code));
  expect(breadcrumbSelector(state).missingElementIds).toEqual(missingElementIds);
  expect(areCurrentBoardAncestorsFetched(state)).toBe(!missingElementIds);
});

it('stays the same object through an edit', () => {
  const before = breadcrumbSelector(on('plan'));
  expect(breadcrumbSelector(applyActions(on('plan'), updateElement({ id: 'work', changes: { title: 'Work' } })))).toBe(
    before,
  );
});
