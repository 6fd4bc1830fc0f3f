import { expect, it } from 'vitest';
import { rememberElementSize } from '#client/canvas/layout/elementBoxes.ts';
import { selectAllElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getXPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { arrangeSelectedElements } from './arrangementActions.ts';

const SIZES = { a: { width: 10, height: 4 }, b: { width: 20, height: 8 }, c: { width: 30, height: 20 } };

it.each([
  ['LEFT', getXPosition, [-10, -10, -10]],
  ['CENTER_HORIZ', getXPosition, [35, 30, 25]],
  ['RIGHT', getXPosition, [80, 70, 60]],
  ['TOP', getYPosition, [0, 0, 0]],
  ['CENTER_VERT', getYPosition, [28, 26, 20]],
  ['BOTTOM', getYPosition, [56, 52, 40]],
  ['HORIZONTAL', getXPosition, [-10, 20, 60]],
  ['VERTICAL', getYPosition, [22, 0, 40]],
] as const)('arranges %s, and leaves what is locked out of it', (arrangement, getCoordinate, expected) => {
  const { dispatch, getState, element } = createBoardStore(
    { id: 'a', location: onCanvas('board', -10, 10) },
    { id: 'b', location: onCanvas('board', 5, 0) },
    { id: 'c', location: onCanvas('board', 60, 40) },
    { id: 'locked', location: onCanvas('board', 300, 300), content: { locked: true } },
  );
  for (const [id, size] of Object.entries(SIZES)) {
    const record = getElements(getState()).get(id);
    if (record) rememberElementSize(record, size);
  }
  dispatch(selectAllElements());
  dispatch(arrangeSelectedElements(arrangement));
  expect(['a', 'b', 'c', 'locked'].map(element).map(getCoordinate)).toEqual([...expected, 300]);
});

it('aligns a board by its tile, not by the box around its name', () => {
  const { dispatch, element } = createBoardStore(
    { id: 'note', location: onCanvas('board', 5, 0) },
    { id: 'tile', elementType: 'BOARD', location: onCanvas('board', 50, 50) },
  );
  dispatch(selectAllElements());
  dispatch(arrangeSelectedElements('LEFT'));
  expect(getXPosition(element('tile'))).toBe(4);
});

it('puts nothing exactly over a locked element', () => {
  const { dispatch, element } = createBoardStore(
    { id: 'backdrop', location: onCanvas('board', 0, 0), content: { locked: true } },
    { id: 'below', location: onCanvas('board', 0, 20) },
    { id: 'beside', location: onCanvas('board', 50, 0) },
  );
  dispatch(selectAllElements());
  dispatch(arrangeSelectedElements('TOP'));
  expect(getYPosition(element('below'))).toBe(20);
});
