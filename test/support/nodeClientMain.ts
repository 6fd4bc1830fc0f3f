import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { setCurrentUserToken } from '#client/auth/authService.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { createElements, createNewElement } from '#client/element/actions/elementCreateActions.ts';
import { getNewElementId } from '#client/element/actions/elementIdActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { fetchBoard } from '#client/element/board/boardService.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createRecordKeeper } from '#client/offline/unsaved/recordKeeper.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { initialiseCurrentUser } from '#client/user/currentUserInitialisation.ts';
import { getCurrentUserId, getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { syncSocketChannels } from '#client/utils/collaboration/collaborationActions.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import { selectIsSocketConnected } from '#client/utils/socket/socketConnectionSelector.ts';
import { socketSendBuffer, toEntryRecords } from '#client/utils/socket/socketSendBuffer.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { randomString } from '#common/uid/randomString.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { insertWords } from './tracedWriting.ts';

const [token = '', bufferFile = ''] = process.argv.slice(2);

const readBuffer = () => toEntryRecords(existsSync(bufferFile) && JSON.parse(readFileSync(bufferFile, 'utf8')));
const records = createRecordKeeper({
  read: readBuffer,
  write(changes) {
    writeFileSync(`${bufferFile}.new`, JSON.stringify(Object.fromEntries(new Map([...readBuffer(), ...changes]))));
    renameSync(`${bufferFile}.new`, bufferFile);
  },
});

const actions: AppAction[] = [];
const recordActions: AppMiddleware = () => (next) => (action) => {
  actions.push(action);
  return next(action);
};

initialiseElementTypes();
setCurrentUserToken(token);
const socketManager = new SocketManager(() => socketSendBuffer(records));
const store = createAppStore([...getMiddleware({ socketManager }), recordActions]);
socketManager.subscribeToStore(store);
const { dispatch, getState } = store;

const getBoardId = () => getCurrentUserRootBoardId(getState()) ?? '';

const commands = {
  async openHomeBoard() {
    await dispatch(initialiseCurrentUser());
    dispatch(currentBoardIdSet({ boardId: getBoardId() }));
    dispatch(syncSocketChannels());
    await dispatch(fetchBoard({ boardId: getBoardId() }));
  },
  createNote: (x = 0) =>
    dispatch(createNewElement({ elementType: ElementType.CARD_TYPE, location: onCanvas(getBoardId(), x) })),
  insertNotes(index: number, count: number) {
    const location = buildListLocation({ listId: getBoardId(), index });
    const ids = Array.from({ length: count }, () => dispatch(getNewElementId()));
    dispatch(createElements({ elements: ids.map((id) => ({ id, elementType: ElementType.CARD_TYPE, location })) }));
    return ids;
  },
  rename: (id: string, title: string) => dispatch(updateElement({ id, changes: { title } })),
  write(id: string, paragraphs: string[]) {
    const content = paragraphs.flatMap((text) => convertSimpleStringToTiptapContent(text).content);
    dispatch(updateElement({ id, changes: { textContent: { type: 'doc', content } } }));
  },
  /** As the editor does at a pause. */
  insert(id: string, words: string, place: number) {
    const textContent = insertWords(getElements(getState()).get(id), { words, place, writing: randomString(8) });
    dispatch(updateElement({ id, changes: { textContent } }));
  },
  move(id: string, x: number) {
    const location = { ...onCanvas(getBoardId()), position: { x, y: 0, score: 0 } };
    dispatch(moveElements({ moves: [{ id, location }] }));
  },
  getRecords: () => [...getElements(getState()).values()].map((element) => toPlainElement(element)),
  getActions: () => actions,
  isConnected: () => selectIsSocketConnected(getState()),
  countUnsent: () => [...socketManager.sendBuffer.getWaiting(getCurrentUserId(getState()))].length,
};

export type NodeClientCommands = typeof commands;

process.on('message', async ({ id, name, args }: { id: number; name: keyof NodeClientCommands; args: never[] }) => {
  const command: (...args: never[]) => unknown = commands[name];
  process.send?.({ id, result: await command(...args) });
});
process.on('disconnect', () => process.exit());
process.send?.({ id: 0 });
