import {
  getPermissionTokenRoute,
  getValidatePasswordRoute,
  PERMISSION_TOKENS_ROUTE,
  type PermissionTokenResponse,
  type PermissionTokensResponse,
  type ValidatePasswordResponse,
} from '#common/api/permissionsApi.ts';
import { AppError } from '#common/error/AppError.ts';
import { readList, readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { isPasswordRight } from '../auth/passwords.ts';
import { BOARD_REFUSALS } from '../boards/boardRefusals.ts';
import { isDeleted } from '../elementStore/elementStore.ts';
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
  const reader = createReader(elements, holder);
  const elementIds = readList(query, 'elementIds');
  const tokens = readList(query, 'ids')
    .flatMap((id) => permissions.getActive(id) ?? [])
    .map(async (permission) => ({
      permissionId: permission.id,
      aclId: permission.aclId,
      elementIds: elementIds.filter((id) => liesOnOrUnder(reader.lookup, id, permission.boardId)),
      passwordProtected: permission.passwordHash !== null,
      token: await permissionTokens.issue(permission),
    }));
  return { tokens: await Promise.all(tokens) };
}

async function validatePassword(call: GuestCall): Promise<ValidatePasswordResponse> {
  const { params, body, elements, permissions, permissionTokens, boardPasswordLimit } = call;
  const permission = permissions.getActive(readText(body, 'permissionId') ?? '');
  if (!permission || !liesOnOrUnder(elements.get, params.boardId ?? '', permission.boardId)) {
    throw new AppError(BOARD_REFUSALS.denied);
  }
  boardPasswordLimit.requireTurn(permission.id);

  const { passwordHash, passwordVersion } = permission;
  const isRight = passwordHash === null || (await isPasswordRight(readText(body, 'password') ?? '', passwordHash));
  if (!isRight) return { success: false };
  return { success: true, token: await permissionTokens.issue(permission, passwordHash ? passwordVersion : undefined) };
}

export const permissionRoutes: Route[] = [
  { method: 'POST', path: getValidatePasswordRoute(':boardId'), access: 'guest', handle: validatePassword },
  { method: 'GET', path: PERMISSION_TOKENS_ROUTE, access: 'guest', handle: getTokens },
  { method: 'GET', path: getPermissionTokenRoute(':permissionId'), access: 'guest', handle: getToken },
];
