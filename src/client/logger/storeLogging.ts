import type { AppMiddleware } from '../store/storeTypes.ts';
import { LoggerChannel } from './loggerConstants.ts';
import { isLoggerDebugEnabled } from './loggerUtils.ts';

const CHANNELS = [
  LoggerChannel.STORE_LOG,
  LoggerChannel.STORE_LOG_MAIN,
  LoggerChannel.STORE_LOG_MEASUREMENTS,
  LoggerChannel.STORE_LOG_EDITOR,
  LoggerChannel.STORE_LOG_COLLAB,
] as const;
type StoreLogChannel = (typeof CHANNELS)[number];

let storeLoggers: Record<StoreLogChannel, AppMiddleware> | undefined;

/** Await it before the stores are made. The loggers are a bundle of their own, fetched only when a channel is on. */
export async function loadStoreLoggers() {
  if (!CHANNELS.some(isLoggerDebugEnabled)) return;
  try {
    storeLoggers = (await import('./storeLoggers.ts')).STORE_LOGGERS;
  } catch (error) {
    console.error('The store loggers could not be loaded', error);
  }
}

/** What a chain gains from the channel: its middleware when it is on, else nothing. */
export const getStoreLogMiddleware = (channel: StoreLogChannel): AppMiddleware[] =>
  storeLoggers && isLoggerDebugEnabled(channel) ? [storeLoggers[channel]] : [];
