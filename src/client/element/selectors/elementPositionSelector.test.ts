import { expect, it } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getTopLeftElementPositionDetails, makeGetElementPixelPosition } from './elementPositionSelector.ts';

const state = stateAfter(
  loadTestElements(
    {
      id: 'board',
      elementType: ElementType.BOARD_TYPE,
      location: onCanvas('home'),
      content: { canvasOrigin: { x: -10, y: -5 } },
    },
    { id: 'far', location: onCanvas('board', -8, 20) },
    { id: 'near', location: onCanvas('board', -3, 2) },
  ),
  currentBoardIdSet({ boardId: 'board' }),
);

it('counts pixels from the origin of the canvas, and keeps the answer through an edit', () => {
  const getPosition = makeGetElementPixelPosition();
  const props = { elementId: 'near', gridSize: 8 };
  const position = getPosition(state, props);

  expect(position).toEqual({ x: 56, y: 56 });
  expect(getPosition(applyActions(state, updateElement({ id: 'near', changes: { width: 20 } })), props)).toBe(position);
});

it('finds the element nearest to the top left corner', () => {
  expect(getTopLeftElementPositionDetails(state)?.elementId).toBe('near');
  expect(getTopLeftElementPositionDetails(stateAfter())).toBeUndefined();
});
