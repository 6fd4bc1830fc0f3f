import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { withAnalytics } from '../analytics/analyticsGateway.ts';
import { sendNewRelicPageAction } from '../analytics/timing/analyticsTimingService.ts';
import { shouldDisableLocalCacheReset } from '../debug/debugUtil.ts';
import {
  getLastRefreshTimeLocalStorage,
  setAppLocalCacheResetLocalStorage,
  setLastRefreshTimeLocalStorage,
} from './appLocalCacheStorageService.ts';

const MULTIPLE_REFRESH_WINDOW = 10 * SECOND;

const hasMultipleAppRefreshesOccurred = (windowMs: number) =>
  Number(getLastRefreshTimeLocalStorage()) + windowMs > getCurrentTime();

/** Somebody who reloads again and again is not happy with what they see, and the cache may be the reason. */
export function recordPageUnload() {
  if (hasMultipleAppRefreshesOccurred(MULTIPLE_REFRESH_WINDOW) && !shouldDisableLocalCacheReset()) {
    setAppLocalCacheResetLocalStorage('true');
    withAnalytics(({ events }) => events.refreshedRepeatedly(sendNewRelicPageAction));
  }
  setLastRefreshTimeLocalStorage(String(getCurrentTime()));
}
