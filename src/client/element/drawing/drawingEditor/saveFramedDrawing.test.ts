import { expect, it } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { saveFramedDrawing } from './saveFramedDrawing.ts';

const FRAME = { width: 200, height: 100 };
const [first, second, others] = ['first', 'second', 'others'].map((id, row) =>
  strokeThrough(id, [10, row * 20], [90, row * 20]),
);

it('takes back only its own strokes of a sketch that somebody else has drawn in since, and brings them back', () => {
  const { dispatch, element } = createBoardStore({ id: 'plan', elementType: 'SKETCH', location: onCanvas('board') });
  const listStrokes = () => getDrawing(element('plan'))?.paths.map(({ id }) => id);
  const target = { elementId: 'plan', frame: FRAME, imageRotation: 0 };
  dispatch(saveFramedDrawing([first], target, ['first']));
  dispatch(saveFramedDrawing([first, second], target, ['second']));
  const drawing = createDrawing([first, second, others], FRAME);
  dispatch({ ...updateElement({ id: 'plan', changes: { drawing } }), remote: true });

  const seen = [undoAction, undoAction, redoAction, redoAction].map((replay) => {
    dispatch(replay());
    return listStrokes();
  });
  expect(seen).toEqual([['first', 'others'], ['others'], ['others', 'first'], ['others', 'first', 'second']]);
});
