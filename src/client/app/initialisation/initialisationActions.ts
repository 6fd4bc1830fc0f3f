import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { APP_SET_INITIALISED, type InitialisationStep } from './initialisationConstants.ts';

/** Every step that is named counts as done, whatever its value. */
export const appSetInitialised = (details: Partial<Record<InitialisationStep, boolean>>) =>
  ({ type: APP_SET_INITIALISED, details, timestamp: getCurrentTime() }) as const;
