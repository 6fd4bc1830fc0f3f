// A window without a browser: the real store and socket, and a stand-in for what is drawn. Whoever needs two of them
// loads this module twice, since a window keeps some of its state in modules.
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { getCanvasElementBoxes, rememberElementSize } from '#client/canvas/layout/elementBoxes.ts';
import { checkCollisions } from '#client/components/collision/checkCollisions.ts';
import type { ElementMeasurement } from '#client/components/measurementsStore/measurementsTypes.ts';
import { syncedMeasurements } from '#client/components/measurementsStore/syncedMeasurements.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { createNewElement } from '#client/element/actions/elementCreateActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { fetchBoard } from '#client/element/board/boardService.ts';
import { finishCurrentEditing, startEditingElement } from '#client/element/editing/currentlyEditingActions.ts';
import { updateReaction } from '#client/element/reactions/reactionActions.ts';
import { deselectAllElements, selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import type { createSocketClient } from '#client/utils/socket/socketClient.ts';
import { createMemoryBuffer } from '#client/utils/socket/testing/socketHarness.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import { selectCanUndo } from '#client/utils/undoRedo/undoRedoSelector.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContentField, getImage, getXPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { getText, insertWords } from './tracedWriting.ts';

/** In grid units. */
const NOTE_WIDTH = 34;
const LINE_LENGTH = 42;

const PICTURE_HEIGHT = 24;
const EMPTY_PICTURE_HEIGHT = 7;
const REACTIONS_HEIGHT = 2.9;

const getTextHeight = (text: string) => 1.9 + 1.8 * Math.max(1, Math.ceil(text.length / LINE_LENGTH));

type Draft = { id: string; words: string; getPlace(text: string): number };
type WindowOptions = { userId: string; boardId: string; createClient: typeof createSocketClient };

initialiseElementTypes();

export function openDrawnWindow({ userId, boardId, createClient }: WindowOptions) {
  setCurrentUserToken(userId);
  const socketManager = new SocketManager(() => createMemoryBuffer(), { createClient });
  const { dispatch, getState } = createAppStore(getMiddleware({ socketManager }));
  socketManager.subscribeToStore({ dispatch, getState });
  let draft: Draft | undefined;
  let writingCount = 0;

  const getNote = (id: string) => getElements(getState()).get(id);
  const getBoxes = () => getCanvasElementBoxes(getState());

  function getHeight(id: string, note: ImQVElement) {
    const typed = draft?.id === id ? draft.words : '';
    const reactions = getContentField(note, 'reactions') as { size: number } | undefined;
    const pictureHeight = getImage(note) ? PICTURE_HEIGHT : EMPTY_PICTURE_HEIGHT;
    const height = isImage(note) ? pictureHeight : getTextHeight(getText(note) + typed);
    return height + (reactions?.size ? REACTIONS_HEIGHT : 0);
  }

  return {
    async open() {
      dispatch(setCurrentUser({ _id: userId, clientId: `${userId}000` } as Parameters<typeof setCurrentUser>[0]));
      dispatch(currentBoardIdSet({ boardId }));
      await dispatch(fetchBoard({ boardId }));
    },

    /** What the browser does at the end of a frame. */
    draw() {
      const gridSize = getGridSize(getState());
      const boxes = getBoxes();
      const shownIds = new Set(boxes.map(({ id }) => id));
      for (const id of Object.keys(syncedMeasurements)) if (!shownIds.has(id)) syncedMeasurements[id] = null;
      for (const { id, element } of boxes) {
        const size = { width: NOTE_WIDTH, height: getHeight(id, element) };
        const newSize = { width: size.width * gridSize, height: size.height * gridSize };
        const previousSize = syncedMeasurements[id];
        if (previousSize?.height === newSize.height) continue;
        syncedMeasurements[id] = newSize as ElementMeasurement;
        rememberElementSize(element, size);
        dispatch(checkCollisions({ elementId: id, previousSize, newSize }));
      }
    },

    listNotes: () =>
      getBoxes().map(({ id, element }) => ({
        id,
        x: getXPosition(element),
        y: getYPosition(element),
        text: getText(element),
      })),
    listBoxes: () => getBoxes().map(({ id, left, top, right, bottom }) => ({ id, left, top, right, bottom })),
    /** Each note that lies on another, with that one, by their texts. */
    listCovered(ignoredIds: ReadonlySet<string>) {
      const boxes = getBoxes().filter(({ id }) => !ignoredIds.has(id));
      return boxes.flatMap((upper) =>
        boxes
          .filter((lower) => upper !== lower && upper.left === lower.left && upper.top <= lower.top)
          .filter((lower) => upper.bottom > lower.top + 0.2)
          .map((lower) => [getText(upper.element), getText(lower.element)]),
      );
    },
    /** The text of all notes, of those in the trash too. */
    getAllText: () => [...getElements(getState()).values()].map(getText).join('\n'),

    /** Types into the note's editor. */
    write(id: string, words: string, getPlace: Draft['getPlace']) {
      dispatch(selectOnlyElements({ ids: [id] }));
      dispatch(startEditingElement({ id }));
      draft = { id, words, getPlace };
    },
    save() {
      if (!draft) return;
      const { id, words, getPlace } = draft;
      const note = getNote(id);
      const place = getPlace(getText(note));
      const textContent = insertWords(note, { words, place, writing: `${userId}${++writingCount}` });
      dispatch(updateElement({ id, changes: { textContent } }));
    },
    /** Ends the typing. Who stays has the editor open still. */
    leave(isStaying = false) {
      draft = undefined;
      if (isStaying) return;
      dispatch(finishCurrentEditing());
      dispatch(deselectAllElements());
    },
    react: (id: string) => dispatch(updateReaction({ updateIds: [id], emojiCode: '+1' })),
    trash: (id: string) => dispatch(moveElementsToTrash({ currentBoardId: boardId, elementIds: [id] })),
    moveToClearPlace(id: string, x: number, from: number) {
      const boxes = getBoxes();
      const height = boxes.filter((box) => box.id === id).map(({ top, bottom }) => bottom - top)[0] ?? 0;
      const others = boxes.filter((box) => box.id !== id && box.left < x + NOTE_WIDTH && box.right > x);
      let y = from;
      while (others.some(({ top, bottom }) => top < y + height + 1 && bottom > y)) y++;
      dispatch(moveElements({ moves: [{ id, location: onCanvas(boardId, x, y) }] }));
    },
    /** What overlaps there, a hand has laid on each other. */
    lay: (id: string, x: number, y: number) =>
      dispatch(moveElements({ moves: [{ id, location: onCanvas(boardId, x, y) }] })),
    /** A picture is low until its file has come. */
    addPicture: (x: number, y: number) =>
      dispatch(
        createNewElement({
          elementType: ElementType.IMAGE_TYPE,
          location: onCanvas(boardId, x, y),
          content: { uploadId: 'upload' },
        }),
      ),
    fillPicture(id: string) {
      const image = { original: `${id}.png`, width: 340, height: 240 };
      dispatch(updateElement({ id, changes: { image }, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    },
    canUndo: () => selectCanUndo(getState()),
    undo: () => dispatch(undoAction()),
    redo: () => dispatch(redoAction()),
    countUnsent: () => [...socketManager.sendBuffer.getWaiting(userId)].length,
    close: () => socketManager.disconnectAndDestroySocket(),
  };
}

export type DrawnWindow = ReturnType<typeof openDrawnWindow>;
