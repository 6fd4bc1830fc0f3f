import { expect, it } from 'vitest';
import { frameAnnotation } from '#common/drawings/annotations/annotationContent.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { currentBoardIdSet } from '../../../currentBoard/currentBoardIdActions.ts';
import { createBoardStore } from '../../../testing/boardStore.ts';
import { loadTestElements } from '../../../testing/elementActions.ts';
import { renderWithStores } from '../../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../../user/currentUserActions.ts';
import { undoAction } from '../../../utils/undoRedo/undoRedoActions.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { convertToSketch, saveAnnotationPaths } from './annotationEditActions.ts';

const STROKE = strokeThrough('a', [10, 10], [90, 40]);
const TARGET = { boardId: 'board', elementId: 'ring', gridSize: 10 };

function openBoard(permissions: number) {
  const content = frameAnnotation([STROKE], 10)?.content;
  const { store } = renderWithStores(
    <div />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: permissions } },
      { id: 'ring', elementType: 'ANNOTATION', location: onCanvas('board'), content },
    ),
    currentBoardIdSet({ boardId: 'board' }),
  );
  return { dispatch: store.dispatch, getRing: () => getElements(store.getState()).get('ring') };
}

it.each([
  [PERMISSION_VALUES.FULL_ACCESS, 'SKETCH'],
  [PERMISSION_VALUES.READ_AND_FEEDBACK, 'ANNOTATION'],
])('with the rights %i, a conversion leaves a %s', (permissions, elementType) => {
  const { dispatch, getRing } = openBoard(permissions);
  dispatch(convertToSketch({ elementId: 'ring' }));
  expect(getElementType(getRing())).toBe(elementType);
});

it('takes an annotation off the board when all its strokes are erased', () => {
  const { dispatch, getRing } = openBoard(PERMISSION_VALUES.FULL_ACCESS);
  dispatch(saveAnnotationPaths([], TARGET));
  expect(getParentId(getRing())).toBe('board-trash');
});

it('leaves the frame of an annotation alone in an undo, once somebody else has drawn in it', () => {
  const ring = {
    id: 'ring',
    elementType: 'ANNOTATION',
    location: onCanvas('board'),
    content: frameAnnotation([STROKE], 10)?.content,
  } as const;
  const { dispatch, element } = createBoardStore(ring);
  const widened = [STROKE, strokeThrough('b', [300, 20])];
  dispatch(saveAnnotationPaths(widened, TARGET));
  const theirs = frameAnnotation([...widened, strokeThrough('c', [200, 20])], 10)?.content ?? {};
  dispatch({ ...updateElement({ id: 'ring', changes: theirs }), sync: false, remote: true });

  dispatch(undoAction());
  expect(getContent(element('ring'))).toMatchObject(theirs);
});
