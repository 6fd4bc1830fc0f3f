import { getPageWindow, hostGlobals } from './environment.ts';
import { matchesMediaQuery } from './platformBrowserUtils.ts';

/** True in both processes of the desktop application, on every operating system. */
export const getIsElectronMac = () => Boolean(hostGlobals.desktopIntegration ?? hostGlobals.qvSession);

export function isIosPwa() {
  const navigator = getPageWindow()?.navigator;
  return navigator !== undefined && 'standalone' in navigator && navigator.standalone === true;
}

export const isNonIosDevicePwa = () =>
  matchesMediaQuery('(display-mode: standalone)') || matchesMediaQuery('(display-mode: window-controls-overlay)');

export const isPwa = () => isIosPwa() || isNonIosDevicePwa();

export function isInIFrame() {
  const page = getPageWindow();
  return page !== undefined && page.self !== page.top;
}
