import { omitBy, range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildListLocation, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { createDice, type Roll } from '#common/testing/dice.ts';
import { createDuplicates } from '../../element/actions/elementCopyActions.ts';
import { createNewElement, deleteElement } from '../../element/actions/elementCreateActions.ts';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { atomicMoveAndUpdate, moveElements } from '../../element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { setElementType, updateElement } from '../../element/actions/elementUpdateActions.ts';
import { addComment, deleteComment, updateComment } from '../../element/comment/store/commentActions.ts';
import { toggleCollapseSelectedCommentThreads } from '../../element/comment/store/commentCollapseActions.ts';
import { getAllComments } from '../../element/comment/store/commentsSelector.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { redoAction, undoAction } from './undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from './undoRedoConstants.ts';
import { getUndoRedoState, selectCanRedo, selectCanUndo } from './undoRedoSelector.ts';

type Store = ReturnType<typeof createBoardStore>;

/** What is on the board and in its trash. A key that is taken back stays as null or false, which reads like none. */
function takePicture({ getState }: Store) {
  const elements = getElements(getState())
    .map((each) => [getElementType(each), getLocation(each), omitBy(getContent(each) ?? {}, (value) => !value)])
    .toObject();
  return JSON.parse(JSON.stringify({ elements, comments: getAllComments(getState()) }));
}

const NEW_TYPES = [
  ElementType.CARD_TYPE,
  ElementType.COLUMN_TYPE,
  ElementType.COMMENT_THREAD_TYPE,
  ElementType.BOARD_TYPE,
  ElementType.IMAGE_TYPE,
  ElementType.LINE_TYPE,
];

type Picture = ReturnType<typeof takePicture>;

function createGestures(store: Store, roll: Roll, pictures: Map<number, Picture>) {
  const { dispatch, getState } = store;
  const pick = <Item>(items: readonly Item[]) => items[roll(items.length)];
  const getIds = (...types: ElementType[]) =>
    [...getElements(getState()).entries()]
      .filter(([id, each]) => id !== 'board' && !isElementInTrashSection(each))
      .filter(([, each]) => types.length === 0 || types.includes(getElementType(each) as ElementType))
      .map(([id]) => id);
  const spot = () => onCanvas('board', roll(100), roll(100));
  const place = (): ElementLocation => {
    const columnId = roll(5) < 2 && pick(getIds(ElementType.COLUMN_TYPE));
    return columnId ? buildListLocation({ listId: columnId, index: 0 }) : spot();
  };
  const word = () => `word ${roll(1000)}`;
  const withElement = (types: ElementType[], run: (id: string) => unknown) => {
    const id = pick(getIds(...types));
    if (id) run(id);
  };

  return {
    create: () => {
      const elementType = pick(NEW_TYPES) ?? 'CARD';
      const content = elementType === 'IMAGE' ? { uploadId: word() } : {};
      dispatch(createNewElement({ elementType, location: spot(), content }));
    },
    createAndEdit: () =>
      dispatch(
        createAndEditElement({
          elementType: pick(['CARD', 'COMMENT_THREAD'] as const) ?? 'CARD',
          location: spot(),
          content: {},
        }),
      ),
    write: () =>
      withElement(['CARD'], (id) => dispatch(updateElement({ id, changes: { textContent: toText(word()) } }))),
    color: () => withElement([], (id) => dispatch(updateElement({ id, changes: { color: word() } }))),
    move: () =>
      withElement(['CARD', 'IMAGE', 'COMMENT_THREAD'], (id) =>
        dispatch(moveElements({ moves: [{ id, location: place() }] })),
      ),
    moveAndResize: () =>
      withElement(['CARD'], (id) =>
        dispatch(atomicMoveAndUpdate({ id, location: spot(), changes: { width: 10 + roll(100) / 100 } })),
      ),
    trash: () => withElement([], (elementId) => dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId }))),
    // What holds others is trashed instead.
    delete: () => withElement(['CARD', 'IMAGE', 'LINE'], (id) => dispatch(deleteElement({ id }))),
    comment: () =>
      withElement(['COMMENT_THREAD'], (threadId) => dispatch(addComment({ threadId, text: toText(word()) }))),
    editComment: () => {
      const threadIds = getIds('COMMENT_THREAD');
      const comments = Object.values(getAllComments(getState())).filter(({ threadId }) => threadIds.includes(threadId));
      const _id = pick(comments)?._id;
      if (_id) dispatch(roll(2) === 0 ? updateComment({ _id, text: toText(word()) }) : deleteComment({ _id }));
    },
    collapse: () =>
      withElement(['COMMENT_THREAD'], (id) => {
        dispatch(selectOnlyElements({ ids: [id] }));
        dispatch(toggleCollapseSelectedCommentThreads(roll(2) === 0));
      }),
    retype: () =>
      withElement(['CARD'], (id) =>
        dispatch(setElementType({ id, elementType: 'DOCUMENT', changes: { displayMode: 'ICON_VIEW' } })),
      ),
    copy: () =>
      withElement(['CARD', 'IMAGE'], (originalElementId) =>
        dispatch(createDuplicates([{ originalElementId, newElementLocation: spot() }])),
      ),
    finishUpload: () =>
      withElement(['IMAGE'], (id) => {
        const image = { original: word() };
        dispatch(updateElement({ id, changes: { image }, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
        // A finished upload is no step: the picture belongs to the element in every state from now on.
        for (const { elements } of pictures.values()) if (elements[id]) elements[id][2].image = image;
      }),
    connect: () =>
      withElement(['LINE'], (id) =>
        withElement(['CARD', 'COMMENT_THREAD'], (elementId) =>
          dispatch(updateElement({ id, changes: { end: { elementId } } as ElementContent })),
        ),
      ),
  };
}

it.each(range(1, 61))('gives back every state of random gestures, to the first and to the last: seed %i', (seed) => {
  const roll = createDice(seed);
  const store = createBoardStore();
  const getDepth = () => getUndoRedoState(store.getState()).get('undoStack').size;
  const pictures = new Map([[0, takePicture(store)]]);
  const gestures = Object.entries(createGestures(store, roll, pictures));
  const log: string[] = [];
  const expectPicture = () => {
    const expected = pictures.get(getDepth());
    if (expected) expect(takePicture(store), `step ${getDepth()} of ${log}`).toEqual(expected);
  };

  for (let count = 0; count < 25; count++) {
    const [name, make] = gestures[roll(gestures.length)] ?? [];
    make?.();
    log.push(`${name} ${getDepth()}`);
    pictures.set(getDepth(), takePicture(store));
  }
  const last = getDepth();

  for (let round = 0; round < 2; round++) {
    while (selectCanUndo(store.getState())) {
      store.dispatch(undoAction());
      expectPicture();
    }
    while (selectCanRedo(store.getState())) {
      store.dispatch(redoAction());
      expectPicture();
    }
    expect(getDepth(), `${log}`).toBe(last);
  }
});
