import { isPlainObject, omit } from 'es-toolkit';
import { getLastNKeys } from '#common/utils/collectionUtils.ts';
import { withSessionStorage } from '../device/deviceSessionService.ts';

// Keeps in this window's session storage how far each board's unsorted notes were scrolled.

const INBOX_RETURN_STATE_LOCAL_STORAGE_KEY = 'quorvine.returnState.inbox';
const RETURN_STATE_LIMIT = 100;

/** In pixels: how far the list was scrolled, and how tall it was. */
type InboxReturnState = { scrollTop: number; height: number };

/** By board id, the one saved longest ago first. */
type ReturnStates = Record<string, InboxReturnState>;

/** Text that is no JSON counts as none. */
function readReturnStates(): ReturnStates {
  const stored = withSessionStorage<unknown>((storage) =>
    JSON.parse(storage.getItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY) ?? '{}'),
  );
  return isPlainObject(stored) ? stored : {};
}

export const getInboxReturnState = (boardId: string): InboxReturnState | undefined => readReturnStates()[boardId];

export function saveInboxReturnState(boardId: string, state: InboxReturnState) {
  const states = getLastNKeys({ ...omit(readReturnStates(), [boardId]), [boardId]: state }, RETURN_STATE_LIMIT);
  withSessionStorage((storage) => storage.setItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY, JSON.stringify(states)));
}

export function clearInboxReturnState() {
  withSessionStorage((storage) => storage.removeItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY));
}
