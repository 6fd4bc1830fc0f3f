// A window without a browser and without views, on several boards: the real store, undo and socket. Whoever needs several
// of them loads this module as often, since a window keeps some of its state in modules.

import { isNil, isPlainObject, mapValues, omit, omitBy } from 'es-toolkit';
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { getErrorNoticeData } from '#client/components/error/errorNoticeSelector.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { createNewElement } from '#client/element/actions/elementCreateActions.ts';
import { loadElements } from '#client/element/actions/elementLoadActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '#client/element/actions/elementTrashActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { refreshBoard } from '#client/element/board/boardService.ts';
import { convertColumnToBoard } from '#client/element/column/columnActions.ts';
import { getAllComments } from '#client/element/comment/store/commentsSelector.ts';
import { convertDocumentsToNotes, convertElementsToDocument } from '#client/element/document/documentActions.ts';
import { duplicateElements } from '#client/element/duplicate/elementDuplicateService.ts';
import { deselectAllElements, selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { purgeOldBoards } from '#client/offline/persistence/middleware/elementPurge.ts';
import { createMemoryShelf } from '#client/offline/unsaved/testing/memoryShelf.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import type { AppMiddleware, AppThunk, RootState } from '#client/store/storeTypes.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { syncSocketChannels } from '#client/utils/collaboration/collaborationActions.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import type { createSocketClient } from '#client/utils/socket/socketClient.ts';
import { createMemoryBuffer } from '#client/utils/socket/testing/socketHarness.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { selectUndoNotice } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { saveSelectionToClipboard } from '#client/workspace/clipboard/clipboardUtils.ts';
import { pasteElements } from '#client/workspace/clipboard/pasteElements.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementDeleteAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DELETE } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementId, ElementLocation, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getBranchElements, isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getContent, getElementType, getLinkTo, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { StoredElement } from '#server/app/components/elementStore/elementRows.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { getText, insertWords } from './tracedWriting.ts';
import { WORK_KINDS } from './workKinds.ts';

type WindowOptions = {
  userId: string;
  clientId: string;
  createClient: typeof createSocketClient;
  /** Told of all work in the store before and after an undo or redo, which may have to fetch its elements first. */
  onReplay(before: string, after: string): void;
  /** Told of what goes past the trash, at the wish of the user. */
  onDelete(work: string): void;
};

const listWork = (state: RootState) =>
  JSON.stringify([[...getElements(state).values()].map(getContent), Object.values(getAllComments(state))]);

initialiseElementTypes();

export function openPlainWindow({ userId, clientId, createClient, onReplay, onDelete }: WindowOptions) {
  setCurrentUserToken(userId);
  const shelf = createMemoryShelf();
  let startCount = 0;
  let earlierLostText = '';

  const watchReplay: AppMiddleware = (api) => (next) => (action) => {
    const isReplay = action.isUndo || action.isRedo;
    const before = isReplay ? listWork(api.getState()) : '';
    if (!action.remote && !isReplay)
      for (const member of flattenBatch(action).filter(({ type }) => type === ELEMENT_DELETE))
        onDelete(getWorkOf((member as ElementDeleteAction).id));
    const result = next(action);
    if (isReplay) onReplay(before, listWork(api.getState()));
    return result;
  };

  function openStore() {
    const socketManager = new SocketManager(() => createMemoryBuffer(shelf), { createClient });
    const store = createAppStore([...getMiddleware({ socketManager }), watchReplay]);
    socketManager.subscribeToStore(store);
    return { ...store, socketManager };
  }
  let { dispatch, getState, socketManager } = openStore();

  const get = (id: ElementId) => getElements(getState()).get(id);
  const getWorkOf = (id: ElementId) => JSON.stringify(getContent(get(id)) ?? {});
  let writingCount = 0;

  function addSentence(id: ElementId, sentence: string) {
    // A synced copy shows, and changes, the text of its original.
    const element = get(getLinkTo(get(id)) ?? id);
    const place = getText(element).length;
    return insertWords(element, {
      words: place ? ` ${sentence}` : sentence,
      place,
      writing: `${clientId}${++writingCount}`,
    });
  }
  const getLostText = () =>
    [earlierLostText, ...(getErrorNoticeData(getState())?.lostTexts ?? []).map(getEditorJsonText)].join('\n');
  const getBoardId = () => getCurrentBoardId(getState()) ?? '';

  function start() {
    // Each start gets a client id of its own, as from the service.
    const user = { _id: userId, clientId: `${clientId.slice(0, -1)}${startCount++ % 10}` };
    dispatch(setCurrentUser(user as Parameters<typeof setCurrentUser>[0]));
  }

  return {
    start,
    /** The page ends, and another one begins with what was on screen. */
    restart() {
      const [elements, boardId] = [getElements(getState()), getBoardId()];
      // The device keeps what a notice offers.
      earlierLostText = getLostText();
      socketManager.disconnectAndDestroySocket();
      ({ dispatch, getState, socketManager } = openStore());
      dispatch(loadElements(elements));
      start();
      dispatch(currentBoardIdSet({ boardId }));
      dispatch(syncSocketChannels());
    },

    /** Goes to a board as a person who follows a tile. What has not been looked at lately is dropped. */
    async visit(boardId: ElementId) {
      dispatch(deselectAllElements());
      dispatch(currentBoardIdSet({ boardId }));
      dispatch({ type: USER_NAVIGATE, userId, newBoardId: boardId, timestamp: Date.now() });
      dispatch(syncSocketChannels());
      await dispatch(refreshBoard({ boardId, loadAncestors: true })).catch(() => {});
      dispatch(purgeOldBoards({ viewedBoards: 2, elements: 0 }));
    },
    getBoardId,
    /** What lies on the board in view, in its columns too. */
    list(...types: ElementType[]) {
      const elements = getElements(getState());
      const boardId = getBoardId();
      return [...elements.keys()].filter((id) => {
        const parentId = getParentId(get(id)) ?? '';
        const isHere =
          parentId === boardId || (getParentId(get(parentId)) === boardId && getElementType(get(parentId)) !== 'BOARD');
        return isHere && types.includes(getElementType(get(id)) as ElementType) && !isElementInTrash(elements, id);
      });
    },
    /** Whether the window offers any tool for it. */
    mayEdit: (id: ElementId) => canWrite(getElementPermissions(getState(), { elementId: id })),
    getType: (id: ElementId) => getElementType(get(id)) as ElementType,
    getContent: (id: ElementId) => getContent(get(id)),
    getParentId: (id: ElementId) => getParentId(get(id)) ?? '',
    listHandWork: (id: ElementId) => getHandWork(get(id)),
    getState,
    perform: (action: Action | AppThunk<unknown>) => void dispatch(action as Action),
    getUndoNotice: () => selectUndoNotice(getState()),
    /** What the window shows on its board otherwise than it is stored. Of other boards it may have an old copy. */
    listDifferences(getStored: (id: ElementId) => StoredElement | undefined) {
      const clean = (value: unknown) =>
        JSON.stringify(value, (_key, each) =>
          isPlainObject(each) ? sortKeys(omit(each, ['timestamp', 'lineIds'])) : each,
        );
      return [...getElements(getState()).entries()].flatMap(([id, record]) => {
        const [shown, stored] = [toPlainElement(record), getStored(id)];
        const boardId = getBranchElements(getElements(getState()), getParentId(record) ?? '')
          .find(isBoard)
          ?.get('id');
        if (shown.elementType === 'SKELETON' || boardId !== getBoardId()) return [];
        if (!stored || stored.location?.section === 'DELETED') return [`${shown.elementType} ${id} is deleted`];
        const describe = ({ elementType, location, content }: Partial<QVElement>): Record<string, unknown> => {
          const { parentId, section, position: { x, y } = {} } = location ?? {};
          const place = section === 'TRASH' ? [section] : [parentId, section, x, y];
          // A window need not know where the original of a synced copy lies.
          return { elementType, place: shown.location && place, ...omit(content ?? {}, ['hasClones', 'threadId']) };
        };
        const [before, after] = [describe(shown), describe(stored)].map((fields) =>
          mapValues(omitBy(fields, isNil), clean),
        );
        const keys = Object.keys({ ...before, ...after }).filter((key) => before[key] !== after[key]);
        return keys.map((key) => `${shown.elementType} shows ${key} ${before[key]}, stored ${after[key]}`);
      });
    },
    isInTrash: (id: ElementId) => !get(id) || isElementInTrash(getElements(getState()), id),
    getWorkOf,

    create: (elementType: ElementType, location: ElementLocation, text?: string, content?: ElementContent) =>
      dispatch(
        createNewElement({
          elementType,
          location,
          content: { ...(text ? { textContent: toText(text) } : { title: 'Made here' }), ...content },
        }),
      ),
    enter(kind: string, id: ElementId, piece: string, slot: number) {
      const element = get(id);
      if (element) dispatch(WORK_KINDS[kind].enter({ id, element, piece, slot }));
    },
    write: (id: ElementId, sentence: string) =>
      dispatch(updateElement({ id, changes: { textContent: addSentence(id, sentence) } })),
    move: (id: ElementId, location: ElementLocation) => dispatch(moveElements({ moves: [{ id, location }] })),
    trash: (id: ElementId) => dispatch(moveElementsToTrash({ currentBoardId: getBoardId(), elementIds: [id] })),
    /** Answers whether there was anything to take: only what may be moved can be cut. */
    take(operation: 'cut' | 'copy', ids: ElementId[]) {
      dispatch(selectOnlyElements({ ids }));
      return dispatch(saveSelectionToClipboard(operation));
    },
    paste: (location: ElementLocation) => dispatch(pasteElements({ location })),
    duplicate: (originalElementId: ElementId, newElementLocation: ElementLocation) =>
      void dispatch(duplicateElements([{ originalElementId, newElementLocation }])),
    convert(id: ElementId) {
      const type = getElementType(get(id));
      if (type === 'CARD') dispatch(convertElementsToDocument([id]));
      if (type === 'DOCUMENT') dispatch(convertDocumentsToNotes([id]));
      if (type === 'COLUMN') void dispatch(convertColumnToBoard({ elementId: id }));
      dispatch(deselectAllElements());
    },
    undo: () => dispatch(undoAction()),
    redo: () => dispatch(redoAction()),

    /** What the user was offered to put into a new note, because the one that it was written into is gone or closed. */
    getLostText,
    countUnsent: () => [...socketManager.sendBuffer.getWaiting(userId)].length,
    close: () => socketManager.disconnectAndDestroySocket(),
  };
}

export type PlainWindow = ReturnType<typeof openPlainWindow>;

const sortKeys = (record: object) =>
  Object.fromEntries(Object.entries(record).toSorted(([a], [b]) => (a < b ? -1 : 1)));
