import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { removeCurrentUserToken, setCurrentUserToken } from '#client/auth/authService.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { getCurrentBoardHasPasswordProtectedError } from '#client/element/board/boardPasswordProtectedSelector.ts';
import { getBoardResource } from '#client/element/board/boardSelector.ts';
import { fetchBoard, fetchBoards, refreshBoard } from '#client/element/board/boardService.ts';
import { getDuplicateLoading } from '#client/element/duplicate/elementDuplicateSelector.ts';
import { duplicateElements } from '#client/element/duplicate/elementDuplicateService.ts';
import { fetchElements } from '#client/element/elementService.ts';
import { getElementByIdSelector, getElements } from '#client/element/selectors/elementSelector.ts';
import { logger } from '#client/logger/logger.ts';
import { hostGlobals } from '#client/platform/environment.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import { initialiseCurrentUser } from '#client/user/currentUserInitialisation.ts';
import { associatePermissionIdToBoard } from '#client/utils/permissions/permissionsActions.ts';
import {
  getCurrentBoardPermissions,
  getUnconstrainedPermissions,
} from '#client/utils/permissions/permissionsSelector.ts';
import { fetchPermissions } from '#client/utils/permissions/permissionTokenActions.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import { socketForceConnect, socketForceDisconnect } from '#client/utils/socket/socketActions.ts';
import { createMemoryBuffer } from '#client/utils/socket/testing/socketHarness.ts';
import { checkVersionBlockedStatus, validateAppVersion } from '#client/utils/versionService.ts';
import { breadcrumbSelector } from '#client/workspace/breadcrumbs/breadcrumbSelector.ts';
import { unlockBoard } from '#client/workspace/passwordProtected/boardPasswordActions.ts';
import { APP_VERSION, createClientConfig } from '#common/config/clientConfig.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getElementType, getParentId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { hashPassword } from '#server/app/components/auth/passwords.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import type { TestAccount } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';

vi.hoisted(() => Object.assign(globalThis, { qvSession: { sessionId: 'qsid-test' } }));

let service: TestService;
let owner: TestAccount;
let socketManager: SocketManager | undefined;

beforeAll(async () => {
  service = await startTestService();
  owner = await service.signUp();
  hostGlobals.__clientconf = createClientConfig({ appOrigin: service.origin, filesOrigin: service.origin });
  initialiseElementTypes();
});
afterEach(() => {
  socketManager?.disconnectAndDestroySocket();
  removeCurrentUserToken();
  vi.restoreAllMocks();
});
afterAll(() => service.close());

/** Without an account the client is a guest. */
async function startClient(boardId: string, account?: TestAccount) {
  socketManager = new SocketManager(() => createMemoryBuffer());
  const store = createAppStore(getMiddleware({ socketManager }));
  socketManager.subscribeToStore(store);

  if (account) setCurrentUserToken(account.token);
  await store.dispatch(initialiseCurrentUser());
  store.dispatch(currentBoardIdSet({ boardId }));
  return { ...store, element: (elementId: string) => getElementByIdSelector(store.getState(), { elementId }) };
}

function seedBoard(parentId = owner.homeId) {
  const boardId = service.seed.add('BOARD', parentId);
  return { boardId, noteId: service.seed.add('CARD', boardId, { content: { title: 'First' } }) };
}

it('opens a board with its way home, and catches up with edits, moves and deletions', async () => {
  const { seed } = service;
  const outer = seedBoard();
  const { boardId, noteId } = seedBoard(outer.boardId);
  const movedId = seed.add('CARD', boardId);
  const deletedId = seed.add('CARD', boardId);
  const { dispatch, getState, element } = await startClient(boardId, owner);

  await dispatch(fetchBoard({ boardId, loadAncestors: true }));
  expect(breadcrumbSelector(getState())).toMatchObject({
    path: [owner.homeId, outer.boardId, boardId],
    complete: true,
  });
  expect(element(deletedId)).toBeDefined();

  seed.change(noteId, { content: { title: 'Second' } });
  seed.move(movedId, outer.boardId);
  seed.move(deletedId, boardId, 'DELETED');
  await dispatch(refreshBoard({ boardId }));

  expect(getTitle(element(noteId))).toBe('Second');
  expect(getParentId(element(movedId))).toBe(outer.boardId);
  expect(element(deletedId)).toBeUndefined();
});

it("gets nothing of another user's board", async () => {
  const { boardId, noteId } = seedBoard();
  const { dispatch, getState, element } = await startClient(boardId, await service.signUp());

  await dispatch(fetchBoard({ boardId }));
  expect(getBoardResource(getState(), boardId)?.error?.code).toBe('BOARD_ACCESS_DENIED');
  expect(getElements(getState()).size).toBe(0);

  await dispatch(fetchElements({ elementIds: [noteId] }));
  expect(getElementType(element(noteId))).toBe('SKELETON');
});

it('lets a guest in by a link, whose breadcrumb ends at the published board', async () => {
  const { boardId, noteId } = seedBoard();
  const link = service.seed.publish(boardId, { value: 9 });
  const { dispatch, getState, element } = await startClient(boardId);

  dispatch(associatePermissionIdToBoard({ permissionId: link.id, boardId }));
  await dispatch(fetchBoard({ boardId, loadAncestors: true }));
  expect(getTitle(element(noteId))).toBe('First');
  // To comment, as the link allows, takes an account.
  expect([getUnconstrainedPermissions, getCurrentBoardPermissions].map((get) => get(getState()))).toEqual([9, 1]);

  await dispatch(
    fetchBoards({ boardIds: breadcrumbSelector(getState()).missingElementIds ?? [], loadAncestors: true }),
  );
  expect(breadcrumbSelector(getState())).toMatchObject({ path: [boardId], detached: true, complete: true });
});

it('exchanges several links at once, and stops at the one with a password', async () => {
  const open = seedBoard();
  const { boardId } = seedBoard();
  const links = [service.seed.publish(open.boardId), service.seed.publish(boardId, { passwordHash: 'hash' })];
  const boardIds = [open.boardId, boardId];
  const { dispatch, getState, element } = await startClient(boardId);

  await dispatch(fetchPermissions({ permissionIds: links.map(({ id }) => id), elementIds: boardIds }));
  await dispatch(fetchBoards({ boardIds }));

  expect(getTitle(element(open.noteId))).toBe('First');
  expect(getCurrentBoardHasPasswordProtectedError(getState())).toBe(true);
});

it('tells those on a board of whoever has come in by its password', async () => {
  const { boardId } = seedBoard();
  const link = service.seed.publish(boardId, { passwordHash: await hashPassword('sesame') });
  const visitor = await service.signUp();
  const watcher = await connectSocket(service.origin, owner, [getLiveActivityChannel(boardId)]);
  const { dispatch, getState } = await startClient(boardId, visitor);
  dispatch(associatePermissionIdToBoard({ permissionId: link.id, boardId }));
  await dispatch(fetchBoard({ boardId }));
  expect([getCurrentBoardHasPasswordProtectedError(getState()), await watcher.take()]).toEqual([true, []]);

  expect(await dispatch(unlockBoard({ boardId, password: 'sesame' }))).toBe(true);
  await vi.waitFor(async () => expect(await watcher.take()).toMatchObject([{ newBoardId: boardId, persist: true }]));
  watcher.socket.close();
});

it("opens one's own board although the link to it is dead", async () => {
  vi.spyOn(logger, 'error').mockReturnValue();
  const { boardId, noteId } = seedBoard();
  const { dispatch, element } = await startClient(boardId, owner);

  await dispatch(fetchBoards({ boardIds: [boardId], permissionIdsOverride: ['../../users/me'] }));
  expect(getTitle(element(noteId))).toBe('First');
});

it('duplicates a board with its contents', async () => {
  const { boardId, noteId } = seedBoard();
  const { dispatch, getState } = await startClient(owner.homeId, owner);
  await dispatch(fetchBoard({ boardId: owner.homeId }));

  const [copy] = await dispatch(
    duplicateElements([{ originalElementId: boardId, newElementLocation: onCanvas(owner.homeId) }]),
  );
  const copyId = copy?.newElementId ?? '';
  await dispatch(refreshBoard({ boardId: copyId }));

  const contents = getElements(getState()).filter((element) => getParentId(element) === copyId);
  expect([...contents.values()].map((element) => getTitle(element))).toEqual(['First']);
  expect(contents.has(noteId)).toBe(false);
  await vi.waitFor(() => expect(getDuplicateLoading(getState(), { elementId: copyId })).toBe(false));
});

it('copies a board without a connection as it was at that moment, once there is one again', async () => {
  const { boardId, noteId } = seedBoard();
  const { dispatch, getState } = await startClient(owner.homeId, owner);
  await dispatch(fetchBoards({ boardIds: [owner.homeId, boardId] }));
  dispatch(socketForceDisconnect());

  const copying = dispatch(
    duplicateElements([{ originalElementId: boardId, newElementLocation: onCanvas(owner.homeId) }]),
  );
  dispatch(updateElement({ id: noteId, changes: { title: 'Later' } }));
  expect(await dispatch(waitForEditsSaved(50))).toBe(false);
  dispatch(socketForceConnect());
  const [{ newElementId: copyId = '' } = {}] = await copying;
  await dispatch(refreshBoard({ boardId: copyId }));

  const contents = getElements(getState()).filter((element) => getParentId(element) === copyId);
  expect([...contents.values()].map((element) => getTitle(element))).toEqual(['First']);
});

it('hears that the running version is fine', async () => {
  expect(await validateAppVersion(APP_VERSION)).toEqual({ safe: true, upToDate: true });
  expect(await checkVersionBlockedStatus(APP_VERSION, 'web')).toBe(false);
});
