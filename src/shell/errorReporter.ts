import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { CURRENT_USER_SET } from '#client/user/currentUserConstants.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';

type Settings = Record<string, unknown>;

/** What an operator puts on the shell's global object, as on the page (`client/analytics/pageClients.ts`). */
type ReporterClient = {
  configure(settings: Settings): void;
  error?(title: string, ...details: unknown[]): void;
  warning?(title: string, ...details: unknown[]): void;
};

const getClient = () =>
  getClientConfig().rollbar?.enabled ? (globalThis as { Rollbar?: ReporterClient }).Rollbar : undefined;

/** Says whose reports these are, and that nobody is to be named in them. */
export function startErrorReporter() {
  const { apiRoot, appVersion, rollbar, serverType } = getClientConfig();
  getClient()?.configure({
    enabled: true,
    accessToken: rollbar?.clientKey,
    environment: serverType,
    captureIp: 'anonymize',
    captureUsername: false,
    captureEmail: false,
    payload: { platform: 'client', context: 'electron', server: { host: apiRoot }, code_version: appVersion },
  });
}

/** A failed connection is no fault of the application. */
const isNetworkFailure = (text: string) => text.includes('Error: net::');

export function reportLogEntry(level: 'error' | 'warning', text: string) {
  if (!isNetworkFailure(text)) getClient()?.[level]?.(text);
}

/** Names the person of the shell's reports, by the id alone. */
export const electronAnalyticsMiddleware: AppMiddleware = () => (next) => (action) => {
  const result = next(action);
  if (action.type === CURRENT_USER_SET)
    getClient()?.configure({ payload: { person: { id: getUserIdFromAction(action) } } });
  return result;
};
