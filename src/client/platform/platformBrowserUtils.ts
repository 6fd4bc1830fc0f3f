import { getPageWindow } from './environment.ts';

const TABLET_USER_AGENT = /ipad|tablet|android(?!.*mobile)|windows(?!.*phone).*touch|kindle|playbook|silk|puffin/i;

const isBrowser = (pattern: RegExp) => (userAgent: string) => pattern.test(userAgent);

export const isFirefoxUserAgent = isBrowser(/Firefox/);
export const isChromeUserAgent = isBrowser(/Chrome/);
export const isEdgeUserAgent = isBrowser(/Edg/);
export const isTabletUserAgent = isBrowser(TABLET_USER_AGENT);

export const getUserAgent = () => getPageWindow()?.navigator.userAgent ?? '';

export const matchesMediaQuery = (query: string) => getPageWindow()?.matchMedia?.(query).matches ?? false;

/** The user has asked the system for less movement. */
export const prefersReducedMotion = () => matchesMediaQuery('(prefers-reduced-motion: reduce)');
