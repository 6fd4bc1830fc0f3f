import type { AppMiddleware } from '../store/storeTypes.ts';
import { isAnalyticsAllowed } from './analyticsConsent.ts';
import { runAnalyticsTask } from './analyticsGateway.ts';
import { handleTimedAction } from './timing/analyticsTimingService.ts';

/** Consent mostly comes after the user is known, and may go again: it is looked at with every action. */
export const analyticsMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) => {
    let isRunning = false;

    return (action) => {
      const result = next(action);
      handleTimedAction(action);

      const wasRunning = isRunning;
      isRunning = isAnalyticsAllowed();
      if (!isRunning && !wasRunning) return result;

      const state = getState();
      if (!isRunning) runAnalyticsTask(({ session }) => session.stop());
      else if (wasRunning) runAnalyticsTask(({ session }) => session.handleAction(action, state));
      else runAnalyticsTask(({ session }) => session.start(state));
      return result;
    };
  };
