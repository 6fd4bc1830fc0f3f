import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

const KEY_PREFIX = 'quorvine.draft.';

type Owner = { userId: string; boardId: string };

const toText = ({ userId, boardId }: Owner) => `${userId} ${boardId}`;

/**
 * A draft counts only while its mark stands. Unlike the draft itself, that goes at once, also from a page that has
 * just saved the strokes and is closing.
 */
export const markDraft = (id: string, owner: Owner) => trySetLocalStorageItem(KEY_PREFIX + id, toText(owner));
export const unmarkDraft = (id: string) => localStorageService.removeItem(KEY_PREFIX + id);

export function findDraftIds(owner: Owner): string[] {
  const keys = Array.from({ length: localStorageService.length }, (_, index) => localStorageService.key(index) ?? '');
  return keys
    .filter((key) => key.startsWith(KEY_PREFIX) && localStorageService.getItem(key) === toText(owner))
    .map((key) => key.slice(KEY_PREFIX.length));
}
