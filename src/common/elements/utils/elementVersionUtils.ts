import { VERSIONABLE_CONTENT_KEYS } from '../elementConstants.ts';

type MaybeText = string | null | undefined;
export type MaybeChanges = Readonly<Record<string, unknown>> | null | undefined;

const DEFAULT_SESSION_ID = 'anon';
const VERSION_ID_REGEX = /^([a-zA-Z0-9]+)-([0-9]+)$/;
const VERSION_SESSION_STRING_REGEX = /^(.*-)?([a-zA-Z0-9]+)$/;

/** A text that becomes null counts too: clearing it is a change. */
export const hasVersionableProperties = (changes: MaybeChanges) =>
  VERSIONABLE_CONTENT_KEYS.some((key) => changes?.[key] !== undefined);

export const getVersionSessionId = (versionId: MaybeText) => versionId?.match(VERSION_ID_REGEX)?.[1] ?? '';

export const getVersionNumber = (versionId: MaybeText) => Number(versionId?.match(VERSION_ID_REGEX)?.[2] ?? 0);

const getVersionSessionString = (sessionId?: MaybeText) =>
  sessionId?.match(VERSION_SESSION_STRING_REGEX)?.[2] ?? DEFAULT_SESSION_ID;

export const createVersionId = (sessionId?: MaybeText, number = 1) => `${getVersionSessionString(sessionId)}-${number}`;

/** An element without a version counts as being at its first. */
export const createNextVersionId = (sessionId: MaybeText, previousVersionId?: MaybeText) =>
  createVersionId(sessionId, (getVersionNumber(previousVersionId) || 1) + 1);
