import { logger } from '../logger/logger.ts';
import { LoggerChannel } from '../logger/loggerConstants.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { pageClients } from './pageClients.ts';

export const analyticsLog = logger.createChannel(LoggerChannel.ANALYTICS);

const logAnalytics = (label: string, isAvailable: boolean, operation: string, ...values: unknown[]) =>
  analyticsLog.log(`%c${label}${isAvailable ? '' : ' (⨯)'}:%c ${operation}`, 'color: grey', '', ...values);

/** Makes calls on a service's client that are logged whether or not there is one. Each call looks for it anew. */
export const runIfAvailable =
  <Client>(label: string, getClient: () => Client | undefined) =>
  <Args extends unknown[]>(operation: string, run: (client: Client, ...args: Args) => void) =>
  (...args: Args) => {
    const client = getClient();
    logAnalytics(label, client !== undefined, operation, ...args);
    if (client !== undefined) run(client, ...args);
  };

/** The way to the native side of the iOS app, where the configuration sends analytics there. */
export function getWebViewPoster(name: 'quorvineAmplitudeAnalytics' | 'quorvineIntercomAnalytics') {
  const handler = getClientConfig().analytics?.passToSwift ? pageClients.webkit?.messageHandlers?.[name] : undefined;
  if (!handler) return undefined;

  return async (message: object) => {
    try {
      await handler.postMessage(message);
    } catch (error) {
      logger.error(`A message to ${name} could not be posted`, error);
    }
  };
}
