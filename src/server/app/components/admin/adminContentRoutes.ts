/*
 * Binds the staff routes for people's content: looking at elements, repairing, moving and erasing
 * them, and recovering orphans. Most handlers are imported. Those written here delete chosen
 * elements of a user, list the boards shared with a user and take a user off one of them. All
 * three resolve the user from the path first, and what they touch has to belong to or name that
 * user.
 */
import {
  ADMIN_ACCESS_LOG_ROUTE,
  ADMIN_ELEMENTS_ROUTE,
  ADMIN_USERS_ROUTE,
  type ElementDeleteResult,
  type SharedBoard,
} from '#common/api/adminApi.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { readFlag, readIds } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import { takeAccess } from '../sharing/access.ts';
import { getAccessLog, logAccess } from './accessLog.ts';
import { fixCanvasOrigin, undoCanvasOriginFix } from './canvasOriginFix.ts';
import { searchUserContent } from './contentSearch.ts';
import { findOwnerId, getContentSummary, getGraph, getPath } from './elementInspection.ts';
import { deleteElement, moveToBoard, restoreShallow, restoreToRootBoard } from './elementRepairs.ts';
import { eraseDeleted } from './erasure.ts';
import { eraseOrphans, getOrphanedContent, recoverOrphans } from './orphanedContent.ts';
import { requireNamedUser, staffRoute } from './staffRoute.ts';

async function deleteElements(call: UserCall) {
  const userId = requireNamedUser(call)._id;

  // A refusal is returned, not thrown, so one bad id doesn't keep the others from being deleted.
  async function tryToDelete(id: string): Promise<ElementDeleteResult> {
    const element = call.elements.get(id);
    const type = element?.elementType;
    // A missing element and somebody else's get the same answer.
    if (!element || findOwnerId(call.elements, element) !== userId)
      return { success: false, message: 'This user has no such element.' };
    if (!element.location) return { success: false, type, message: "A root board can't be deleted." };
    // An element that is already deleted skips this step but still reaches the next, so a later
    // request with "full" can erase what an earlier one only deleted.
    if (!isDeleted(element)) deleteElement(call, element, userId);
    return { success: true, type, assets: readFlag(call.body, 'full') ? await eraseDeleted(call, id) : undefined };
  }

  const results: Record<string, ElementDeleteResult> = {};
  // One at a time, so an element listed after its board is looked up when the board's deletion is
  // done.
  for (const id of readIds(call.body, 'elementIds')) results[id] = await tryToDelete(id);
  return results;
}

function getSharedBoards(call: UserCall) {
  const { elements } = call;
  const userId = requireNamedUser(call)._id;
  // Logged before anything is read, with a fixed reason, so this route needs none in its query.
  logAccess(call, userId, 'Shared boards');

  const sharedBoards = elements.getBoardIdsGrantedTo(userId).flatMap((boardId): SharedBoard[] => {
    const path = getPath(elements, boardId);
    // The path starts with the board itself.
    const [board] = path;
    const owner = getOwnerId(elements, boardId);
    if (!board || isDeleted(board) || owner === userId) return [];
    // A board also counts as in the trash when something further along its path is there.
    const inTrash = path.some(({ location }) => location?.section === BoardSection.TRASH);
    // The permission is 0 when the board's own acl has no entry for the user.
    return [{ boardId, title: getContentSummary(board), owner, permission: board.acl?.[userId] ?? 0, inTrash }];
  });
  return { sharedBoards };
}

function removeFromBoard(call: UserCall) {
  const person = requireNamedUser(call);
  const boardId = call.params.boardId ?? '';
  // A board that doesn't name the person is refused here. Its owner gets past this check and is
  // refused by takeAccess.
  if (!call.elements.getBoardIdsNaming(person._id).includes(boardId))
    throw notFound('This board is not shared with that user.');
  takeAccess(call, { boardId, person, actorId: call.user._id });
  return {};
}

const ELEMENT_ROUTE = `${ADMIN_ELEMENTS_ROUTE}/:elementId`;
const USER_ROUTE = `${ADMIN_USERS_ROUTE}/:userId`;

/**
 * Handlers read placeholders by name, so :boardId has to match call.params.boardId in
 * removeFromBoard.
 */
export const adminContentRoutes: Route[] = [
  staffRoute('GET', `${ELEMENT_ROUTE}/graph`, getGraph),
  staffRoute('PUT', `${ELEMENT_ROUTE}/shallow-restore`, restoreShallow),
  staffRoute('PUT', `${ELEMENT_ROUTE}/restore`, restoreToRootBoard),
  staffRoute('PUT', `${ELEMENT_ROUTE}/move`, moveToBoard),
  staffRoute('PUT', `${ELEMENT_ROUTE}/fix-origin`, fixCanvasOrigin),
  staffRoute('PUT', `${ELEMENT_ROUTE}/restore-locations`, undoCanvasOriginFix),
  staffRoute('GET', ADMIN_ACCESS_LOG_ROUTE, getAccessLog),
  staffRoute('GET', `${USER_ROUTE}/search-content`, searchUserContent),
  staffRoute('GET', `${USER_ROUTE}/orphaned-content`, getOrphanedContent),
  staffRoute('POST', `${USER_ROUTE}/orphaned-content/:groupId/recover`, recoverOrphans),
  staffRoute('DELETE', `${USER_ROUTE}/orphaned-content/:groupId`, eraseOrphans),
  staffRoute('DELETE', `${USER_ROUTE}/elements`, deleteElements),
  staffRoute('GET', `${USER_ROUTE}/shared-boards`, getSharedBoards),
  staffRoute('DELETE', `${USER_ROUTE}/shared-boards/:boardId`, removeFromBoard),
];
