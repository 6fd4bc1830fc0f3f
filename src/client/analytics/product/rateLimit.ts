import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

const getAmplitudeThrottleLocalStorageKey = (name: string) => `quorvine.amplitude_limit.${name}`;

export const markAsSent = (name: string) =>
  trySetLocalStorageItem(getAmplitudeThrottleLocalStorageKey(name), String(getCurrentTime()));

/** Whether an event of that name may be sent now; if so, it counts as sent. The limit outlasts the page. */
export function takeTurn(name: string, interval: number) {
  const lastSent = Number(localStorageService.getItem(getAmplitudeThrottleLocalStorageKey(name)));
  if (lastSent > 0 && lastSent + interval > getCurrentTime()) return false;
  markAsSent(name);
  return true;
}
