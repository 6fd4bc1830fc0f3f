/*
 * Tests how annotations are saved, converted, and replayed by undo and redo. The first tests check
 * which rights a conversion needs and what becomes of an annotation without strokes. The later
 * ones save strokes, let a change by somebody else arrive and then undo, to see that the other
 * person's work survives.
 */
import { expect, it } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { frameAnnotation, getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { roundToStep } from '#common/maths/roundToStep.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { convertToSketch, saveAnnotationPaths } from './annotationEditActions.ts';

/**
 * At the grid size of 10 in `TARGET`, this runs from 1 to 9 grid units across and from 1 to 4
 * down.
 */
const STROKE = strokeThrough('a', [10, 10], [90, 40]);
const TARGET = { boardId: 'board', elementId: 'ring', gridSize: 10 };

/**
 * The rights are set on the board alone; the annotation has no `acl` of its own.
 */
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
  // `getRing` is a function so that each call reads the element as the store then has it.
  return { dispatch: store.dispatch, getRing: () => getElements(store.getState()).get('ring') };
}

it.each([
  [PERMISSION_VALUES.FULL_ACCESS, 'SKETCH'],
  [PERMISSION_VALUES.READ_AND_FEEDBACK, 'ANNOTATION'],
])('with the rights %i, a conversion leaves a %s', (permissions, elementType) => {
  const { dispatch, getRing } = openBoard(permissions);
  dispatch(convertToSketch({ elementId: 'ring' }));
  // Without the right to write, the thunk returns before it dispatches, so the type stays as it
  // was.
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
  // The new stroke at 300 lies beyond the 90 where the first one ends, so the save widens the
  // frame.
  const widened = [STROKE, strokeThrough('b', [300, 20])];
  dispatch(saveAnnotationPaths(widened, TARGET));
  // The third stroke, at 200, falls within the width already reached.
  const theirs = frameAnnotation([...widened, strokeThrough('c', [200, 20])], 10)?.content ?? {};
  dispatch({ ...updateElement({ id: 'ring', changes: theirs }), sync: false, remote: true });

  // The save named no touched strokes, so the undo has none of its own to take back.
  dispatch(undoAction());
  expect(getContent(element('ring'))).toMatchObject(theirs);
});

/** Where the strokes begin on the board. What a frame rounds off does not count. */
const showStrokes = (element: MaybeElement) =>
  getAnnotationPaths(element, 10).map(({ id, points }) => `${id} from ${roundToStep(points[0][0], 5)}`);

// `steps` moves the annotation to the right in grid units, and `size` multiplies its width. Moved
// by 7 steps of 10, the strokes from 10, -55 and 300 show at 80, 15 and 370. At twice the width
// they show at 20, -110 and 600.
it.each([
  ['drawn in it', 0, 1, ['a from 10', 'theirs from -55'], 'own from 300'],
  ['drawn in it and moved it', 7, 1, ['a from 80', 'theirs from 15'], 'own from 370'],
  ['enlarged it', 0, 2, ['a from 20', 'theirs from -110'], 'own from 600'],
])(
  'takes back only its own strokes of an annotation once somebody else has %s, and brings them back',
  (_case, steps, size, others, drawn) => {
    const [own, theirs] = [strokeThrough('own', [300, 20], [330, 80]), strokeThrough('theirs', [-55, 20], [-30, 30])];
    const frame = (...paths: DrawingPaths) => {
      const { position, content } = frameAnnotation(paths, 10) ?? {};
      return { location: onCanvas('board', position?.x, position?.y), content };
    };
    const { dispatch, element } = createBoardStore({ id: 'ring', elementType: 'ANNOTATION', ...frame(STROKE) });

    // Only `own` is named as touched, which leaves `a` to tell how far the annotation has moved
    // since.
    dispatch(saveAnnotationPaths([STROKE, own], TARGET, ['own']));
    const { location, content } = frame(STROKE, own, theirs);
    // Position and width are scaled alike, so that each stroke begins at twice its former x when
    // `size` is 2. The y stays, as `showStrokes` reads only x.
    const [x, y] = [Number(location.position?.x) * size + steps, Number(location.position?.y)];
    const changes = { ...content, width: Number(content?.width) * size };
    dispatch({ type: 'ELEMENT_MOVE_AND_UPDATE', id: 'ring', location: onCanvas('board', x, y), changes, remote: true });

    // The second undo has to work on what the redo has laid into the moved or enlarged annotation.
    const seen = [undoAction, redoAction, undoAction].map((replay) => {
      dispatch(replay());
      return showStrokes(element('ring'));
    });
    expect(seen).toEqual([others, [...others, drawn], others]);
  },
);
