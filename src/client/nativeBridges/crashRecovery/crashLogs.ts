import { isPlainObject } from 'es-toolkit';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import type { NativeCrash } from '../../platform/nativePlugins.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

const MAX_LOGS = 50;
/** A crash counts while the board holds this share of the elements that it held then. */
const ELEMENT_COUNT_SHARE = 0.9;
const SAFETY_FACTOR = 1.25;
const STEPS_PER_UNIT = 20;

type CrashLog = Omit<NativeCrash, 'boardId'>;

const getKey = (boardId: string) => `quorvine.crashLogs.${boardId}`;

export function getBoardCrashLogs(boardId: string): CrashLog[] {
  const rawLogs = localStorageService.getItem(getKey(boardId));
  try {
    return JSON.parse(rawLogs ?? '[]').filter(isPlainObject);
  } catch {
    manuallyReportError({ errorMessage: 'Failed to parse crash logs', custom: { rawLogs, boardId } });
    trySetLocalStorageItem(getKey(boardId), '[]');
    return [];
  }
}

export function appendCrashLog(boardId: string, log: CrashLog) {
  trySetLocalStorageItem(getKey(boardId), JSON.stringify([...getBoardCrashLogs(boardId), log].slice(-MAX_LOGS)));
}

/** A little above the largest scale at which the board has crashed; 0 when no crash counts. */
export function getZoomLimit(logs: readonly CrashLog[], elementCount: number) {
  const scales = logs
    .filter((log) => log.elementCount !== undefined && log.elementCount * ELEMENT_COUNT_SHARE <= elementCount)
    .map(({ zoomLevel }) => zoomLevel || 0);
  return Math.min(1, Math.ceil(Math.max(0, ...scales) * SAFETY_FACTOR * STEPS_PER_UNIT) / STEPS_PER_UNIT);
}
