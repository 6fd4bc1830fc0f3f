import { expect, it } from 'vitest';
import { ELEMENT_CREATE, ELEMENT_DELETE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildBoardHierarchies } from '#common/elements/utils/boardHierarchyUtils.ts';
import { buildBoardSummaries } from '#common/elements/utils/boardSummaryUtils.ts';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { loadElements } from '../actions/elementLoadActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { fullVirtualBoardParentGraphSelector } from '../selectors/elementGraphSelector.ts';
import { boardHierarchiesLoad, boardHierarchiesLoadElements } from './hierarchy/boardHierarchiesActions.ts';
import { getBoardHierarchiesMapSelector } from './hierarchy/boardHierarchiesSelector.ts';
import { boardSummariesLoad } from './summary/boardSummariesActions.ts';
import { getBoardSummariesArraySelector } from './summary/boardSummariesSelector.ts';

const element = (id: string, elementType: ElementType, parentId: string, content = {}) =>
  buildElement({ id, elementType, location: onCanvas(parentId), content });

const move = (from: string, to: string) => ({
  type: ELEMENT_MOVE_MULTI,
  moves: [{ id: 'board', from: onCanvas(from), location: onCanvas(to) }],
});

it.each([
  [['a', 'x'], move('a', 'b'), ['b', 'x']],
  [['x', 'a'], move('a', 'b'), ['b', 'x']],
  [['a', 'b'], move('a', 'b'), ['b']],
  [['x', 'a'], move('a', 'a'), ['x', 'a']],
  [['a'], { ...move('a', 'b'), remote: true }, ['a']],
  [['a'], boardHierarchiesLoadElements([element('board', 'BOARD', 'b')]), ['a']],
  [['a'], { type: ELEMENT_DELETE, id: 'board' }, undefined],
])('takes the parents %j through %j to %j', (parentIds, action, expected) => {
  const state = stateAfter(boardHierarchiesLoad({ board: parentIds }), action);
  expect(getBoardHierarchiesMapSelector(state).board).toEqual(expected);
});

it('counts the boards that hold an alias as parents, once the hierarchies are initialised', () => {
  const elements = [
    element('p', 'BOARD', 'home'),
    element('board', 'BOARD', 'p'),
    element('column', ElementType.COLUMN_TYPE, 'y'),
    element('first', 'ALIAS', 'x', { linkTo: 'board' }),
    element('second', 'ALIAS', 'column', { linkTo: 'board' }),
    element('listed', 'BOARD', 'column'),
    element('third', 'ALIAS', 'x', { linkTo: 'listed' }),
    element('alone', 'BOARD', 'column'),
  ];
  const expected = { p: ['home'], board: ['x', 'y', 'p'], listed: ['x', 'y'], alone: ['y'] };
  const state = stateAfter(
    loadElements(elements),
    boardHierarchiesLoad({ alone: ['left'] }),
    boardHierarchiesLoadElements(elements),
  );

  expect(buildBoardHierarchies(elements)).toEqual(expected);
  expect(fullVirtualBoardParentGraphSelector(state)).toEqual({});
  expect(
    fullVirtualBoardParentGraphSelector(applyActions(state, appSetInitialised({ boardHierarchies: true }))),
  ).toEqual(expected);
});

it("keeps the summaries in step with the user's own changes", () => {
  const loaded = [
    element('template', 'BOARD', 'home', { title: 'Old', color: 'red', isTemplate: true }),
    element('gone', 'BOARD', 'home'),
    element('note', 'CARD', 'home'),
  ];
  const state = stateAfter(
    boardSummariesLoad(buildBoardSummaries(loaded)),
    updateElement({ id: 'template', changes: { title: 'Renamed' } }),
    { type: ELEMENT_CREATE, ...element('new', 'BOARD', 'home', { title: 'New' }) },
    { type: ELEMENT_DELETE, id: 'gone' },
  );
  expect(getBoardSummariesArraySelector(state)).toEqual([
    { id: 'template', title: 'Renamed', color: 'red', isTemplate: true },
    { id: 'new', title: 'New', color: null },
  ]);
});
