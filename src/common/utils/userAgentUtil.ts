import UAParser from 'ua-parser-js';
import { APP_NAME } from '../config/clientConfig.ts';

// The desktop window runs in a Chromium browser, and all of those carry this token.
const DESKTOP_RUNTIME_NAME = 'Chrome';
const UNKNOWN_BROWSER = 'Unknown';

export const filterQuorvineUA = (token: string) => token.startsWith(APP_NAME);
const filterRuntimeUA = (token: string) => token.startsWith(DESKTOP_RUNTIME_NAME);
const getTokenVersion = (token: string) => token.slice(token.lastIndexOf('/') + 1);

/** Gives nothing for a user agent that does not name the application. */
export function parseUserAgent(userAgent: string) {
  const tokens = userAgent.split(' ');
  const appToken = tokens.find(filterQuorvineUA);
  if (!appToken) return undefined;

  const runtimeVersion = getTokenVersion(tokens.find(filterRuntimeUA) ?? '');
  return { appVersion: getTokenVersion(appToken), runtimeVersion, isDesktopRuntime: runtimeVersion !== '' };
}

export function safelyGetUserAgentBrowserName(userAgent: string | null | undefined): string {
  // Given no text, the parser would describe the browser that it runs in.
  if (!userAgent) return UNKNOWN_BROWSER;
  try {
    return new UAParser(userAgent).getBrowser().name ?? UNKNOWN_BROWSER;
  } catch {
    return UNKNOWN_BROWSER;
  }
}
