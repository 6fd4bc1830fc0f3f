import {
  createNextVersionId,
  getVersionNumber,
  getVersionSessionId,
  hasVersionableProperties,
  type MaybeChanges,
} from './elementVersionUtils.ts';

type MaybeVersionId = string | null | undefined;

const SERVER_SESSION_ID = 'server';

export const VersionComparisonResult = {
  IGNORE_VERSIONING: 0,
  CREATE_SERVER_VERSION: 1,
  USE_NEW_VERSION_ID: 2,
  /** The writer's own later change has arrived already. */
  IGNORE_CHANGE: 3,
  VERSION_CONFLICT: 4,
  /** The change builds on a version that the receiver has not seen yet. */
  OUTDATED_SERVER_VERSION: 5,
} as const;
export type VersionComparisonResult = (typeof VersionComparisonResult)[keyof typeof VersionComparisonResult];

/** `currentId` is held by the receiver; the change was made on `modifiedId` and wants to become `newId`. */
export function compareQuorvineVersions(
  changes: MaybeChanges,
  currentId: MaybeVersionId,
  modifiedId: MaybeVersionId,
  newId: MaybeVersionId,
): VersionComparisonResult {
  if (!modifiedId && !newId && !hasVersionableProperties(changes)) return VersionComparisonResult.IGNORE_VERSIONING;

  const accepted = newId ? VersionComparisonResult.USE_NEW_VERSION_ID : VersionComparisonResult.CREATE_SERVER_VERSION;
  if (!currentId || currentId === modifiedId) return accepted;
  if (!modifiedId) return newId ? VersionComparisonResult.VERSION_CONFLICT : accepted;

  const currentSession = getVersionSessionId(currentId);
  if (getVersionSessionId(modifiedId) !== currentSession) return VersionComparisonResult.VERSION_CONFLICT;
  if (getVersionNumber(modifiedId) > getVersionNumber(currentId))
    return VersionComparisonResult.OUTDATED_SERVER_VERSION;
  return getVersionSessionId(newId) === currentSession
    ? VersionComparisonResult.IGNORE_CHANGE
    : VersionComparisonResult.VERSION_CONFLICT;
}

export const createServerVersionId = (currentId: MaybeVersionId) => createNextVersionId(SERVER_SESSION_ID, currentId);

/** The version that the element holds after the change; undefined when it keeps the one it has. */
export function getNextVersionId(
  result: VersionComparisonResult,
  currentId: MaybeVersionId,
  newId: MaybeVersionId,
): string | undefined {
  switch (result) {
    case VersionComparisonResult.IGNORE_CHANGE:
    case VersionComparisonResult.IGNORE_VERSIONING:
      return undefined;
    case VersionComparisonResult.CREATE_SERVER_VERSION:
      return createServerVersionId(currentId);
    default:
      return newId || createServerVersionId(currentId);
  }
}
