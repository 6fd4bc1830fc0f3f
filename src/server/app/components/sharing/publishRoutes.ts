import {
  type BoardPermissionsResponse,
  getBoardPermissionsRoute,
  getValidatePreviewPasswordRoute,
} from '#common/api/permissionsApi.ts';
import {
  getPublicEditRoute,
  getPublishPasswordRoute,
  getPublishResetRoute,
  getPublishRoute,
  type PublishResponse,
} from '#common/api/sharingApi.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canEditPermissions } from '#common/permissions/permissionUtil.ts';
import { readText } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { flag, optional } from '../../parsers.ts';
import { hashPassword } from '../auth/passwords.ts';
import { readNewPassword } from '../auth/registration.ts';
import { isBoardPasswordRight } from '../permissions/boardPassword.ts';
import { getPermission } from '../permissions/rights.ts';
import { revokeLink, saveLink, toBoardPermission } from './publication.ts';
import { requireBoard, requireShareableBoard } from './sharedBoard.ts';

/** A link's id is its key: who manages only this board must not get the one that opens the board around it. */
function getPermissions(call: UserCall): BoardPermissionsResponse {
  const { elements, permissions, holder } = call;
  const links = getGoverningBoards(elements.get, requireBoard(call)._id)
    .flatMap((board) => permissions.getActiveOnBoard(getElementId(board) ?? '') ?? [])
    .filter(({ boardId }) => canEditPermissions(getPermission(elements, holder, boardId)));
  return { permissions: links.map(toBoardPermission) };
}

/** The caller may still see a link that somebody else has since closed or reset. */
function requireLink(call: UserCall) {
  const board = requireShareableBoard(call);
  const link = call.permissions.getActiveOnBoard(board._id);
  if (!link || link.id !== readText(call.body, 'permissionId')) throw notFound('This link is no longer in use.');
  return { board, link };
}

const publish = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireShareableBoard(call), { canComment: optional(flag)(call.body.commentsEnabled) }),
});

function unpublish(call: UserCall) {
  revokeLink(call, requireShareableBoard(call));
  return {};
}

const resetLink = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireLink(call).board, { isReset: true }),
});

const enablePublicEditing = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireShareableBoard(call), { canEdit: true }),
});

function disablePublicEditing(call: UserCall) {
  const board = requireShareableBoard(call);
  if (call.permissions.getActiveOnBoard(board._id)) saveLink(call, board, { canEdit: false });
  return {};
}

async function setPassword(call: UserCall) {
  requireLink(call);
  const passwordHash = await hashPassword(readNewPassword(call.body), call.caller);
  // Board and link may have changed while the hash was made.
  saveLink(call, requireLink(call).board, { passwordHash });
  return {};
}

function removePassword(call: UserCall) {
  saveLink(call, requireLink(call).board, { passwordHash: null });
  return {};
}

async function validatePreviewPassword(call: UserCall) {
  const password = readText(call.body, 'password') ?? '';
  return { success: await isBoardPasswordRight(call, requireLink(call).link, password) };
}

export const publishRoutes: Route[] = [
  { method: 'GET', path: getBoardPermissionsRoute(':boardId'), handle: getPermissions },
  { method: 'POST', path: getPublishRoute(':boardId'), handle: publish },
  { method: 'DELETE', path: getPublishRoute(':boardId'), handle: unpublish },
  { method: 'POST', path: getPublishResetRoute(':boardId'), handle: resetLink },
  { method: 'POST', path: getPublicEditRoute(':boardId'), handle: enablePublicEditing },
  { method: 'DELETE', path: getPublicEditRoute(':boardId'), handle: disablePublicEditing },
  { method: 'PUT', path: getPublishPasswordRoute(':boardId'), handle: setPassword },
  { method: 'DELETE', path: getPublishPasswordRoute(':boardId'), handle: removePassword },
  { method: 'POST', path: getValidatePreviewPasswordRoute(':boardId'), handle: validatePreviewPassword },
];
