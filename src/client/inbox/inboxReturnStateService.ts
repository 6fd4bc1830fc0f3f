import { isPlainObject, omit } from 'es-toolkit';
import { getLastNKeys } from '#common/utils/collectionUtils.ts';
import { getPageWindow } from '../platform/environment.ts';

// Keeps in this window's session storage how far each board's unsorted notes were scrolled.

const INBOX_RETURN_STATE_LOCAL_STORAGE_KEY = 'quorvine.returnState.inbox';
const RETURN_STATE_LIMIT = 100;

/** In pixels: how far the list was scrolled, and how tall it was. */
type InboxReturnState = { scrollTop: number; height: number };

/** By board id, the one saved longest ago first. */
type ReturnStates = Record<string, InboxReturnState>;

/** The shell has no storage, a page may be denied it, and what it holds may be no JSON: all of that answers nothing. */
function trySessionStorage<Result>(work: (storage: Storage) => Result) {
  try {
    const storage = getPageWindow()?.sessionStorage;
    return storage && work(storage);
  } catch {
    return undefined;
  }
}

function readReturnStates(): ReturnStates {
  const stored = trySessionStorage<unknown>((storage) =>
    JSON.parse(storage.getItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY) ?? '{}'),
  );
  return isPlainObject(stored) ? stored : {};
}

export const getInboxReturnState = (boardId: string): InboxReturnState | undefined => readReturnStates()[boardId];

export function saveInboxReturnState(boardId: string, state: InboxReturnState) {
  const states = getLastNKeys({ ...omit(readReturnStates(), [boardId]), [boardId]: state }, RETURN_STATE_LIMIT);
  trySessionStorage((storage) => storage.setItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY, JSON.stringify(states)));
}

export function clearInboxReturnState() {
  trySessionStorage((storage) => storage.removeItem(INBOX_RETURN_STATE_LOCAL_STORAGE_KEY));
}
