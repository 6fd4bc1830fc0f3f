import {
  getPermissionTokenRoute,
  PERMISSION_TOKENS_ROUTE,
  type PermissionTokenResponse,
  type PermissionTokensResponse,
} from '#common/api/permissionsApi.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { AppError } from '#common/error/AppError.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { readList, readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { BOARD_REFUSALS } from '../boards/boardRefusals.ts';
import { isDeleted } from '../elementStore/elementStore.ts';
import { createReader, type Reader } from './rights.ts';

const liesOnOrUnder = ({ lookup }: Reader, elementId: string, boardId: string) =>
  getGoverningBoards(lookup, elementId).some((board) => getElementId(board) === boardId);

async function getToken(call: GuestCall): Promise<PermissionTokenResponse> {
  const { params, query, elements, holder, permissions, permissionTokens } = call;
  const permission = permissions.getActive(params.permissionId ?? '');
  if (!permission) throw new AppError(BOARD_REFUSALS.denied);

  const { id: permissionId, aclId, boardId, value, passwordHash } = permission;
  const reader = createReader(elements, holder);
  const element = reader.lookup(readText(query, 'elementId') || boardId);
  if (!element) throw new AppError(BOARD_REFUSALS.notFound);
  if (!liesOnOrUnder(reader, element._id, boardId)) throw new AppError(BOARD_REFUSALS.denied);
  if (isDeleted(element)) throw new AppError(BOARD_REFUSALS.deleted);

  const token = await permissionTokens.issue(permission);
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
      elementIds: elementIds.filter((id) => liesOnOrUnder(reader, id, permission.boardId)),
      passwordProtected: permission.passwordHash !== null,
      token: await permissionTokens.issue(permission),
    }));
  return { tokens: await Promise.all(tokens) };
}

export const permissionRoutes: Route[] = [
  { method: 'GET', path: PERMISSION_TOKENS_ROUTE, access: 'guest', handle: getTokens },
  { method: 'GET', path: getPermissionTokenRoute(':permissionId'), access: 'guest', handle: getToken },
];
