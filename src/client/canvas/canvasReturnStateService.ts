import { isPlainObject, omit } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getLastNKeys } from '#common/utils/collectionUtils.ts';
import { localStorageService, trySetLocalStorageItem } from '../utils/services/localStorage/localStorage.ts';

// Keeps in this browser's local storage where each board was left.

const RETURN_STATE_LOCAL_STORAGE_KEY = 'quorvine.returnState';
const RETURN_STATE_LIMIT = 100;

export type CanvasReturnState = {
  /** Both in grid units, from the corner of the canvas document. */
  scrollLeft?: number;
  scrollTop?: number;
  /** The origin that the scroll was measured from: somebody may move it while the user is away. */
  canvasOrigin?: Point;
};

/** The states by board id, the one saved longest ago first. */
type ReturnStates = Record<string, CanvasReturnState>;

function readReturnStates(): ReturnStates {
  try {
    const stored: unknown = JSON.parse(localStorageService.getItem(RETURN_STATE_LOCAL_STORAGE_KEY) ?? '{}');
    return isPlainObject(stored) ? stored : {};
  } catch {
    return {};
  }
}

const writeReturnStates = (states: ReturnStates) =>
  trySetLocalStorageItem(RETURN_STATE_LOCAL_STORAGE_KEY, JSON.stringify(states));

export const getCanvasReturnState = (boardId: string): CanvasReturnState | undefined => readReturnStates()[boardId];

export const saveCanvasReturnState = (boardId: string, state: CanvasReturnState) =>
  writeReturnStates(getLastNKeys({ ...omit(readReturnStates(), [boardId]), [boardId]: state }, RETURN_STATE_LIMIT));

export const clearBoardsFromCanvasReturnState = (...boardIds: string[]) =>
  writeReturnStates(omit(readReturnStates(), boardIds));

export const clearCanvasReturnState = () => localStorageService.removeItem(RETURN_STATE_LOCAL_STORAGE_KEY);
