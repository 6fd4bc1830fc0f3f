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
import { readText } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { flag, optional } from '../../parsers.ts';
import { hashPassword } from '../auth/passwords.ts';
import { readNewPassword } from '../auth/registration.ts';
import { isBoardPasswordRight } from '../permissions/boardPassword.ts';
import { getShownLinks } from './linkInvites.ts';
import { revokeLink, saveLink, toBoardPermission } from './publication.ts';
import { requireBoard, requireManagedBoard } from './sharedBoard.ts';

const getPermissions = (call: UserCall): BoardPermissionsResponse => ({
  permissions: getShownLinks(call, requireBoard(call)._id).map(toBoardPermission),
});

/** The caller may still see a link that somebody else has since closed or reset. */
function requireLink(call: UserCall) {
  const board = requireManagedBoard(call);
  const link = call.permissions.getActiveOnBoard(board._id);
  if (!link || link.id !== readText(call.body, 'permissionId')) throw notFound('This link is no longer in use.');
  return { board, link };
}

const publish = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireManagedBoard(call), { canComment: optional(flag)(call.body.commentsEnabled) }),
});

function unpublish(call: UserCall) {
  revokeLink(call, requireManagedBoard(call));
  return {};
}

const resetLink = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireLink(call).board, { isReset: true }),
});

const enablePublicEditing = (call: UserCall): PublishResponse => ({
  permission: saveLink(call, requireManagedBoard(call), { canEdit: true }),
});

function disablePublicEditing(call: UserCall) {
  const board = requireManagedBoard(call);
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
