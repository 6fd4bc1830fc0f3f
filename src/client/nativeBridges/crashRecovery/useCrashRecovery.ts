/*
 * Keeps a record of what was on screen when the page crashed, and derives from it the smallest
 * zoom scale for the open board. During use the native plugin is told the board, its element count
 * and the scale. On the next start the latest unreported crash is fetched and added to that
 * board's stored log, and the log of the open board becomes a limit in the store.
 */
import { useEffect, useMemo, useReducer } from 'react';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { canvasZoomScaleSelector } from '../../canvas/store/canvasZoomSelector.ts';
import { zoomState } from '../../canvas/zoom/zoomStateSingleton.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardChildIds } from '../../element/selectors/currentBoardSelector.ts';
import { logger } from '../../logger/logger.ts';
import { getNativePlugin } from '../../platform/nativePlugins.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { appendCrashLog, getBoardCrashLogs, getZoomLimit } from './crashLogs.ts';
import { selectMinimumZoomScale, setZoomLimit } from './crashRecoveryReducer.ts';

type ShownBoard = { boardId?: string | null; elementCount: number };

async function collectCrash() {
  const crash = await getNativePlugin('WebCrashReportPlugin')?.getLatestUnreportedWebCrash();
  if (!crash?.boardId) return;

  // The board id is already part of the storage key, so the logged entry goes without it.
  const { boardId, ...log } = crash;
  appendCrashLog(boardId, log);
  logger.error('Recovered from crash');
  manuallyReportError({ errorMessage: 'Device ran out of resources while viewing a board', custom: crash });
}

/** The native side outlives the page, and can tell the next one what this one showed last. */
function useCrashReporting({ boardId, elementCount }: ShownBoard) {
  const plugin = getNativePlugin('WebCrashReportPlugin');
  const zoomLevel = useAppSelector(canvasZoomScaleSelector);

  useEffect(() => {
    if (boardId) void plugin?.recordBoardData({ boardId, elementCount, zoomLevel });
  }, [plugin, boardId, elementCount, zoomLevel]);

  // Scales that zoomState announces go straight to the plugin, besides the store's scale above.
  // Unregistering needs the same function, hence the constant.
  useEffect(() => {
    const record = (scale: number) => void plugin?.recordZoomLevel({ zoomLevel: scale });
    zoomState.registerZoomSubscriber(record);
    return () => zoomState.unregisterZoomSubscriber(record);
  }, [plugin]);
}

function useZoomLimitation({ boardId, elementCount }: ShownBoard) {
  const dispatch = useAppDispatch();
  // The board that has just crashed is usually open again before its crash has been collected.
  const [isCollected, markCollected] = useReducer(() => true, false);
  // The reducer ignores its argument and answers true, so markCollected can be handed to then as
  // it is.
  useEffect(() => void collectCrash().then(markCollected), []);

  // isCollected is not read inside; its change makes the memo read the storage again, now with the
  // crash just appended.
  const logs = useMemo(() => (boardId ? getBoardCrashLogs(boardId) : []), [boardId, isCollected]);
  // Worked out on each render, since adding or removing elements can change which crashes count.
  const limit = getZoomLimit(logs, elementCount);
  const storedLimit = useAppSelector(selectMinimumZoomScale);

  // The comparison saves needless actions. A board without crashes has the limit 0, which replaces
  // the one left by the board before it.
  useEffect(() => {
    if (limit !== storedLimit) dispatch(setZoomLimit(limit));
  }, [dispatch, limit, storedLimit]);
}

/** A large board, zoomed far out, can exhaust a phone's memory. This keeps the user from the same crash again. */
export function useCrashRecovery() {
  const boardId = useAppSelector(getCurrentBoardId);
  const elementCount = useAppSelector((state) => getCurrentBoardChildIds(state)?.length ?? 0);
  useCrashReporting({ boardId, elementCount });
  useZoomLimitation({ boardId, elementCount });
}
