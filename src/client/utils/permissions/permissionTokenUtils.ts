import type { PermissionTokenClaims } from '#common/permissions/permissionModel.ts';
import { simpleDecodeJwt } from '../../auth/authTokenClientUtils.ts';

/** Tokens also come from the address, where anything can stand. */
const isComplete = (payload: Record<string, unknown> | null): payload is PermissionTokenClaims =>
  ['permissionId', 'aclId', 'boardId'].every((name) => typeof payload?.[name] === 'string');

/** Reads a token without checking its signature: the service does that whenever it is presented. */
export function readPermissionToken(token: string): PermissionTokenClaims | undefined {
  const payload = simpleDecodeJwt(token);
  return isComplete(payload) ? payload : undefined;
}
