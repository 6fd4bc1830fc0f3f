import {
  getPermissionTokenRoute,
  getValidatePasswordRoute,
  PERMISSION_TOKENS_ROUTE,
  type PermissionTokenResponse,
  type PermissionTokensResponse,
  type ValidatePasswordResponse,
} from '#common/api/permissionsApi.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { AppError } from '#common/error/AppError.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { readList, readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { BOARD_REFUSALS } from '../boards/boardRefusals.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import { isBoardPasswordRight } from './boardPassword.ts';
import { MAX_LINKS } from './permissionTokens.ts';
import { createReader, liesOnOrUnder } from './rights.ts';

async function getToken(call: GuestCall): Promise<PermissionTokenResponse> {
  const { params, query, elements, holder, permissions, permissionTokens } = call;
  const permission = permissions.getActive(params.permissionId ?? '');
  if (!permission) throw new AppError(BOARD_REFUSALS.denied);

  const { id: permissionId, aclId, boardId, value, passwordHash } = permission;
  const reader = createReader(elements, holder);
  const element = reader.lookup(readText(query, 'elementId') || boardId);
  if (!element) throw new AppError(BOARD_REFUSALS.notFound);
  if (!liesOnOrUnder(reader.lookup, element._id, boardId)) throw new AppError(BOARD_REFUSALS.denied);
  if (isDeleted(element)) throw new AppError(BOARD_REFUSALS.deleted);

  // The session may have given the password already, in a page that did not keep the token.
  const isUnlocked = passwordHash !== null && holder.links?.some((link) => link.aclId === aclId && !link.isLocked);
  const token = await permissionTokens.issue(permission, isUnlocked ? permission.passwordVersion : undefined);
  return { token, permissionId, aclId, boardId, value, passwordProtected: passwordHash !== null };
}

async function getTokens(call: GuestCall): Promise<PermissionTokensResponse> {
  const { query, elements, holder, permissions, permissionTokens } = call;
  const { lookup } = createReader(elements, holder);
  // Anybody may ask for thousands of each, so no link is held against every element.
  const places = readList(query, 'elementIds').flatMap((id) =>
    getGoverningBoards(lookup, id).map((board) => ({ id, boardId: getElementId(board) })),
  );
  const placesByBoard = Map.groupBy(places, ({ boardId }) => boardId);
  const tokens = readList(query, 'ids')
    .slice(0, MAX_LINKS)
    .flatMap((id) => permissions.getActive(id) ?? [])
    .map(async (permission) => ({
      permissionId: permission.id,
      aclId: permission.aclId,
      elementIds: placesByBoard.get(permission.boardId)?.map(({ id }) => id) ?? [],
      passwordProtected: permission.passwordHash !== null,
      token: await permissionTokens.issue(permission),
    }));
  return { tokens: await Promise.all(tokens) };
}

async function validatePassword(call: GuestCall): Promise<ValidatePasswordResponse> {
  const { params, body, elements, permissions, permissionTokens } = call;
  const permission = permissions.getActive(readText(body, 'permissionId') ?? '');
  if (!permission || !liesOnOrUnder(elements.get, params.boardId ?? '', permission.boardId)) {
    throw new AppError(BOARD_REFUSALS.denied);
  }
  const { passwordHash, passwordVersion } = permission;
  if (!(await isBoardPasswordRight(call, permission, readText(body, 'password') ?? ''))) return { success: false };
  return { success: true, token: await permissionTokens.issue(permission, passwordHash ? passwordVersion : undefined) };
}

export const permissionRoutes: Route[] = [
  { method: 'POST', path: getValidatePasswordRoute(':boardId'), access: 'guest', handle: validatePassword },
  { method: 'GET', path: PERMISSION_TOKENS_ROUTE, access: 'guest', handle: getTokens },
  { method: 'GET', path: getPermissionTokenRoute(':permissionId'), access: 'guest', handle: getToken },
];
