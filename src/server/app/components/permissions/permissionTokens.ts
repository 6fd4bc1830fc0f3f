import type { PermissionTokenClaims } from '#common/permissions/permissionModel.ts';
import type { HeldLink, PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Session } from '../sessions/sessionStore.ts';
import type { Signer } from '../sessions/signer.ts';
import type { PermissionStore, StoredPermission } from './permissionStore.ts';

type Presented = { claims: PermissionTokenClaims; time: number };

/** Far more than anybody follows. Each link of a session is looked at whenever something is delivered to it. */
export const MAX_LINKS = 300;

export function createPermissionTokens(permissions: PermissionStore, signer: Signer) {
  // Joining a channel and some requests bring no tokens, so those that a session has shown keep counting for it.
  const presentedBySession = new Map<string, Map<string, Presented>>();

  const knownPermissions = new Map<string, StoredPermission | undefined>();
  permissions.onChange(() => knownPermissions.clear());

  function forgetOldTokens() {
    for (const [sid, presented] of presentedBySession) {
      for (const [key, { time }] of presented) if (Date.now() - time > DAY) presented.delete(key);
      if (presented.size === 0) presentedBySession.delete(sid);
    }
  }

  function remember(sid: string, claims: PermissionTokenClaims) {
    if (!presentedBySession.has(sid)) forgetOldTokens();
    const presented = presentedBySession.get(sid) ?? new Map<string, Presented>();
    presentedBySession.set(sid, presented);
    // A link can have any number of tokens, which all say the same.
    const key = `${claims.permissionId} ${claims.passwordVersion}`;
    presented.delete(key);
    presented.set(key, { claims, time: Date.now() });
    for (const oldest of presented.keys()) {
      if (presented.size <= MAX_LINKS) break;
      presented.delete(oldest);
    }
  }

  const getRemembered = (sid: string) =>
    [...(presentedBySession.get(sid)?.values() ?? [])]
      .filter(({ time }) => Date.now() - time <= DAY)
      .map(({ claims }) => claims);

  function toLinks({ permissionId, passwordVersion }: PermissionTokenClaims): HeldLink[] {
    if (!knownPermissions.has(permissionId)) knownPermissions.set(permissionId, permissions.getActive(permissionId));
    const permission = knownPermissions.get(permissionId);
    if (!permission) return [];
    const isLocked = permission.passwordHash !== null && passwordVersion !== permission.passwordVersion;
    return [{ aclId: permission.aclId, isLocked }];
  }

  return {
    /** A token that proves the link and, with its version, the password. */
    issue: ({ id, aclId, boardId }: StoredPermission, passwordVersion?: number) =>
      signer.sign('permission', { permissionId: id, aclId, boardId, passwordVersion } satisfies PermissionTokenClaims),

    /** Answers the claims of the genuine tokens, and remembers them for the session. */
    async present(session: Session | undefined, tokens: readonly string[]) {
      const genuine: PermissionTokenClaims[] = [];
      for (const token of [...new Set(tokens)].slice(-MAX_LINKS)) {
        const claims = await signer.verify<PermissionTokenClaims>('permission', token);
        if (!claims) continue;
        genuine.push(claims);
        if (session) remember(session.sid, claims);
      }
      return genuine;
    },

    /** Who is asking, with the links that are valid at this moment. A guest has only the given claims. */
    getHolder: (session: Session | undefined, claims: readonly PermissionTokenClaims[] = []): PermissionHolder => ({
      userId: session?.userId,
      links: (session ? getRemembered(session.sid) : claims).flatMap(toLinks),
    }),
  };
}
