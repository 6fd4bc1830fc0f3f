import { decodeJwt } from 'jose/jwt/decode';
import type { PermissionTokenClaims } from '#common/permissions/permissionModel.ts';

/** Reads a token without checking its signature: the service does that whenever it is presented. */
export function readPermissionToken(token: string): PermissionTokenClaims | undefined {
  try {
    const claims = decodeJwt<PermissionTokenClaims>(token);
    const isComplete = [claims.permissionId, claims.aclId, claims.boardId].every((id) => typeof id === 'string');
    return isComplete ? claims : undefined;
  } catch {
    // Tokens also come from the address, where anything can stand.
    return undefined;
  }
}
