import { omit, pick } from 'es-toolkit';
import type { PlatformDetails } from '#common/platform/platformTypes.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { withPerformanceMonitor } from '../../analytics/analyticsGateway.ts';
import { sendNewRelicPageAction } from '../../analytics/timing/analyticsTimingService.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';

/** A workspace that mounts later than this was reached through other pages, whose time would count as its own. */
const ARMING_WINDOW = 10 * SECOND;
const BOARD_COUNTS_GRACE = SECOND;

const areMetricsReadyToSend = (activityIndicatorsTime: number, boardCountsTime: number, areCountsAwaited: boolean) =>
  Boolean(activityIndicatorsTime) && (Boolean(boardCountsTime) || !areCountsAwaited);

/** Reports once how many milliseconds passed from its creation until the workspace was usable. */
export function createPageInitialisationMonitoringSingleton(report: (initialisationDuration: number) => void) {
  const createdAt = getCurrentTime();
  const createdAtMonotonic = performance.now();
  let activityIndicatorsTime = 0;
  let boardCountsTime = 0;
  let areBoardCountsAwaited = false;
  let isArmed = false;
  let isSent = false;

  function attemptSend() {
    if (isSent || !areMetricsReadyToSend(activityIndicatorsTime, boardCountsTime, areBoardCountsAwaited)) return;
    isSent = true;
    report(Math.max(activityIndicatorsTime, boardCountsTime) - createdAt);
  }

  return {
    initialiseTimer() {
      isArmed = performance.now() - createdAtMonotonic < ARMING_WINDOW;
    },
    cancelTimer() {
      isArmed = false;
    },
    setActivityIndicatorsInitialised() {
      if (!isArmed || activityIndicatorsTime) return;
      activityIndicatorsTime = getCurrentTime();
      setTimeout(attemptSend, BOARD_COUNTS_GRACE);
    },
    setBoardCountsInitialised() {
      if (!isArmed || boardCountsTime) return;
      boardCountsTime = getCurrentTime();
      attemptSend();
    },
    registerBoardCountsWaiting() {
      areBoardCountsAwaited = true;
    },
  };
}

const getPlatformAttributes = ({ type, features, ...details }: PlatformDetails) => ({
  ...omit(details, ['applicationPlatform', 'screenOrientation']),
  platformType: type,
  ...pick(features, ['isTouch', 'isRetina', 'supportsWebSockets', 'supportsIndexedDb']),
  supportsServiceWorkers: features.supportsServiceWorker,
  supportsWebWorkers: features.supportsWorker,
});

const scriptLoadTime = performance.now();

/** Writes to the browser's performance timeline, where a profile or an observer finds it. */
export const workspaceInitialisationMonitoringSingleton = createPageInitialisationMonitoringSingleton((duration) => {
  performance.measure('appInitialised', { start: scriptLoadTime, duration: Math.max(duration, 0) });
  withPerformanceMonitor((monitor) => monitor.sendPageLoadFinished(performance.timeOrigin + scriptLoadTime + duration));
  sendNewRelicPageAction('appInitialised', {
    initialisationDuration: Math.round(duration),
    ...getPlatformAttributes(platformSingleton),
  });
});
