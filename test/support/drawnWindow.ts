// A window without a browser: the real store and socket, and a stand-in for what is drawn. Whoever needs two of them
// loads this module twice, since a window keeps some of its state in modules.
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { getCanvasElementBoxes, rememberElementSize } from '#client/canvas/layout/elementBoxes.ts';
import { checkCollisions } from '#client/components/collision/collisionActions.ts';
import { takeTypingTransactionId } from '#client/components/collision/shiftCause.ts';
import type { ElementMeasurement } from '#client/components/measurementsStore/measurementsTypes.ts';
import { syncedMeasurements } from '#client/components/measurementsStore/syncedMeasurements.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { fetchBoard } from '#client/element/board/boardService.ts';
import { startEditingElement } from '#client/element/editing/currentlyEditingActions.ts';
import { updateReaction } from '#client/element/reactions/reactionActions.ts';
import { deselectAllElements, selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import type { createSocketClient } from '#client/utils/socket/socketClient.ts';
import { socketSendBuffer } from '#client/utils/socket/socketSendBuffer.ts';
import { createMemoryStorage } from '#client/utils/socket/testing/socketHarness.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { toLines } from '#common/documentEditor/merge/textLines.ts';
import { type OriginRun, readOrigin, withOrigin } from '#common/documentEditor/merge/textOrigin.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import {
  getContentField,
  getTextContent,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';

/** In grid units. */
const NOTE_WIDTH = 34;
const LINE_LENGTH = 42;

const getNoteHeight = (text: string, hasReactions: boolean) =>
  1.9 + 1.8 * Math.max(1, Math.ceil(text.length / LINE_LENGTH)) + (hasReactions ? 2.9 : 0);

const getText = (note: ImQVElement | undefined) => getEditorJsonText(getTextContent(note)) ?? '';

/** The runs with some signs written between them. */
function insertRun(runs: readonly OriginRun[], run: OriginRun, place: number): OriginRun[] {
  const inserted: OriginRun[] = [];
  let at = 0;
  for (const [writing, start, length] of runs) {
    const cut = Math.min(Math.max(place - at, 0), length);
    if (cut > 0) inserted.push([writing, start, cut]);
    if (place >= at && place < at + length) inserted.push(run);
    if (cut < length) inserted.push([writing, start + cut, length - cut]);
    at += length;
  }
  return place >= at ? [...inserted, run] : inserted;
}

type Insertion = { words: string; place: number; writing: string };

/** The note's text with the words in it, as the editor would save it: each sign says where it comes from. */
function insertWords(note: ImQVElement | undefined, { words, place, writing }: Insertion) {
  const [text, content] = [getText(note), getTextContent(note) as JsonContent];
  const { root, runs } = readOrigin(content, toLines(content.content));
  const edited = convertSimpleStringToTiptapContent(text.slice(0, place) + words + text.slice(place));
  return withOrigin(edited, root, insertRun(runs, [writing, 0, words.length], place));
}

type Draft = { id: string; words: string; getPlace(text: string): number };
type WindowOptions = { userId: string; boardId: string; createClient: typeof createSocketClient };

initialiseElementTypes();

export function openDrawnWindow({ userId, boardId, createClient }: WindowOptions) {
  setCurrentUserToken(userId);
  const socketManager = new SocketManager(() => socketSendBuffer(createMemoryStorage()), { createClient });
  const { dispatch, getState } = createAppStore(getMiddleware({ socketManager }));
  socketManager.subscribeToStore({ dispatch, getState });
  let draft: Draft | undefined;
  let writingCount = 0;

  const getNote = (id: string) => getElements(getState()).get(id);
  const getBoxes = () => getCanvasElementBoxes(getState());

  function getHeight(id: string, note: ImQVElement) {
    const typed = draft?.id === id ? draft.words : '';
    const reactions = getContentField(note, 'reactions') as { size: number } | undefined;
    return getNoteHeight(getText(note) + typed, !!reactions?.size);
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
    /** Each note that lies on another, with that one, by their texts. */
    listCovered(ignoredIds: ReadonlySet<string>) {
      const boxes = getBoxes().filter(({ id }) => !ignoredIds.has(id));
      return boxes.flatMap((upper) =>
        boxes
          .filter((lower) => upper !== lower && upper.left === lower.left && upper.top <= lower.top)
          .filter((lower) => upper.bottom > lower.top + 0.1)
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
      dispatch(updateElement({ id, changes: { textContent }, transactionId: takeTypingTransactionId(id) }));
    },
    leave() {
      draft = undefined;
      dispatch(deselectAllElements());
    },
    react: (id: string) => dispatch(updateReaction({ updateIds: [id], emojiCode: '+1' })),
    trash: (id: string) => dispatch(moveElementsToTrash({ currentBoardId: boardId, elementIds: [id] })),
    moveToClearPlace(id: string, x: number, from: number) {
      const boxes = getBoxes();
      const height = boxes.filter((box) => box.id === id).map(({ top, bottom }) => bottom - top)[0] ?? 0;
      const others = boxes.filter((box) => box.id !== id && box.left === x);
      let y = from;
      while (others.some(({ top, bottom }) => top < y + height + 1 && bottom > y)) y++;
      dispatch(moveElements({ moves: [{ id, location: onCanvas(boardId, x, y) }] }));
    },
    undo: () => dispatch(undoAction()),
    redo: () => dispatch(redoAction()),
    countUnsent: () => [...socketManager.sendBuffer.getWaiting(userId)].length,
    close: () => socketManager.disconnectAndDestroySocket(),
  };
}

export type DrawnWindow = ReturnType<typeof openDrawnWindow>;
