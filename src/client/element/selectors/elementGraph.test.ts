import { describe, expect, it, vi } from 'vitest';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { getElementChildIdsSorted, getElementChildren } from './elementChildrenSelector.ts';
import { elementGraphDataSelector, elementGraphSelector } from './elementGraphSelector.ts';
import { getBranchElementsSelector, getElementChildrenIdsThunk } from './elementTraversalSelector.ts';

const element = (id: string, elementType: QVElement['elementType'], parentId?: string, linkTo?: string) => ({
  id,
  elementType,
  location: parentId ? onCanvas(parentId) : undefined,
  content: linkTo ? { linkTo } : {},
});

const boards = stateAfter(
  loadTestElements(
    element('R', 'BOARD'),
    element('B', 'BOARD', 'R'),
    element('C', 'COLUMN', 'B'),
    { id: 'K', location: inList('C', 20) },
    element('A', 'ALIAS', 'R', 'B'),
    { id: 'T', location: { parentId: 'B', section: BoardSection.TRASH } },
  ),
);

const edit = (id: string, changes: object) => ({ type: ELEMENT_UPDATE, updates: [{ id, changes }] });

describe('the element graph', () => {
  it('indexes everything outside the trash', () => {
    expect(elementGraphDataSelector(boards)).toEqual({
      elementGraph: { '': ['R'], R: ['B', 'A'], B: ['C'], C: ['K'] },
      boardVisibleElementGraph: { R: ['B', 'A'], B: ['C', 'K'] },
      parentIdMap: { R: null, B: 'R', C: 'B', K: 'C', A: 'R' },
      elementIdToAncestorBoardIdMap: { R: null, B: 'R', C: 'B', K: 'B', A: 'R' },
      aliasIdToPhysicalIdMap: { A: 'B' },
      boardIdToAliasIdsMap: { B: ['A'] },
      columnIdToParentBoardIdMap: { C: 'B' },
      elementIdToVirtualParentIdsMap: { B: ['R', 'R'] },
    });
  });

  it.each([
    ['whose parent is not loaded', [], null],
    ['in a column whose board is not loaded', [element('C', 'COLUMN', 'B')], 'B'],
    ['in a column without a parent', [element('C', 'COLUMN')], ''],
    ['in a cycle of parents', [element('C', 'COLUMN', 'D'), element('D', 'COLUMN', 'C')], 'D'],
  ])('finds the nearest board of a note %s', (_, others, boardId) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const state = stateAfter(loadTestElements(element('K', 'CARD', 'C'), ...others));
    expect(elementGraphDataSelector(state).elementIdToAncestorBoardIdMap.K).toBe(boardId);
  });

  it('follows moves and deletions', () => {
    elementGraphSelector(boards);
    const moves = [{ id: 'K', from: inList('C'), location: onCanvas('B') }];
    const moved = applyActions(boards, { type: ELEMENT_MOVE_MULTI, moves, remote: true });
    expect(elementGraphSelector(moved).B).toEqual(['C', 'K']);

    const deleted = applyActions(moved, { type: ELEMENT_DELETE, id: 'C', location: onCanvas('B') });
    expect(elementGraphSelector(deleted).B).toEqual(['K']);
  });

  it('shows an element again that somebody else has moved on the board while it was trashed here', () => {
    const inTrash = { parentId: 'B-trash', section: BoardSection.TRASH };
    const trashed = applyActions(boards, {
      type: ELEMENT_MOVE_MULTI,
      moves: [{ id: 'C', from: onCanvas('B'), location: inTrash }],
    });
    expect(elementGraphSelector(trashed).B).toBeUndefined();

    const moves = [{ id: 'C', from: onCanvas('B'), location: onCanvas('B', 10) }];
    const crossed = applyActions(trashed, { type: ELEMENT_MOVE_MULTI, moves, remote: true });
    expect(elementGraphSelector(crossed).B).toEqual(['C']);
  });

  it('is left alone by an edit of content, as are the summaries', () => {
    const edited = applyActions(boards, edit('K', { color: 'red' }));
    expect(getElementSummariesSelector(edited)).toBe(getElementSummariesSelector(boards));
    expect(elementGraphSelector(edited)).toBe(elementGraphSelector(boards));
  });

  it('is rebuilt for a state restored without its cache, and gone after signing out', () => {
    const restored = createAppStore([], boards.filter((_, key) => key !== 'cache') as typeof boards).getState();
    expect(elementGraphSelector(restored).C).toEqual(['K']);
    expect(elementGraphSelector(applyActions(restored, { type: LOGOUT, force: true }))).toEqual({});
  });
});

describe('children and ancestors', () => {
  const state = applyActions(
    boards,
    loadTestElements({ id: 'J', location: inList('C', 10) }, element('P', 'CARD', 'C')),
  );

  it("lists a list's children by score, and a clone's from its original", () => {
    expect(getElementChildIdsSorted()(state, { elementId: 'C' })).toEqual(['J', 'K']);
    expect(getElementChildIdsSorted()(state, { elementId: 'clone', originalElementId: 'C' })).toEqual(['J', 'K']);
    expect(getElementChildIdsSorted()(state, { elementId: 'K' })).toEqual([]);
  });

  it('hands a view the same children until one of them changes', () => {
    const getChildren = getElementChildren();
    const children = getChildren(state, { elementId: 'C' });
    expect(getChildren(applyActions(state, edit('B', { title: 'Plan' })), { elementId: 'C' })).toBe(children);
    expect(getChildren(applyActions(state, edit('P', { color: 'red' })), { elementId: 'C' })).not.toBe(children);
  });

  it('gives a branch as the ancestors, nearest first, and then the element', () => {
    expect([...getBranchElementsSelector()(state, { elementId: 'K' }).keys()]).toEqual(['C', 'B', 'R', 'K']);
  });

  it('gives the children of several elements once each', () => {
    const store = createAppStore([createThunkMiddleware()], state);
    expect(store.dispatch(getElementChildrenIdsThunk(['B', 'R', 'B', 'K']))).toEqual(['C', 'B', 'A']);
  });
});
