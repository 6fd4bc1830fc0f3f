/*
 * Handles exceptions that nothing else in the shell caught. Known network errors are logged as
 * warnings and passed over. The first other error shows a box and then quits with code 1; further
 * ones are only logged.
 */
import type { Host } from './host/hostTypes.ts';
import { mainLogger } from './mainLogger.ts';

const NETWORK_ERROR_MESSAGES = [
  'net::ERR_INTERNET_DISCONNECTED',
  'net::ERR_PROXY_CONNECTION_FAILED',
  'net::ERR_CONNECTION_RESET',
  'net::ERR_CONNECTION_CLOSE',
  'net::ERR_CONNECTION_CLOSED',
  'net::ERR_NAME_NOT_RESOLVED',
  'net::ERR_CONNECTION_TIMED_OUT',
  'net::ERR_NETWORK_IO_SUSPENDED',
];
const NETWORK_ERROR_CODES = [
  'ECONNRESET',
  'ECONNREFUSED',
  'ENOTFOUND',
  'EAI_AGAIN',
  'ENETUNREACH',
  'ETIMEDOUT',
  'EPIPE',
];

const FATAL_ERROR_TEXT = [
  'Sorry, an error occurred that could not be recovered and Quorvine must exit.',
  'If this problem continues to occur, please contact support.',
].join('\n');

/**
 * The message must equal an entry as a whole, without a prefix such as "Error: ". Errors of Node's
 * sockets and name lookups are known by their code instead.
 */
const isNetworkError = ({ message, code = '' }: NodeJS.ErrnoException) =>
  NETWORK_ERROR_MESSAGES.includes(message) || NETWORK_ERROR_CODES.includes(code);

export function initialiseUnhandledErrorHandler(host: Pick<Host, 'showErrorBox' | 'quit'>) {
  let isEnding = false;

  // When the terminal has gone, every log entry would otherwise raise the next error.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});

  process.on('uncaughtException', async (thrown: unknown) => {
    // Anything can be thrown, so a bare string is wrapped to have a message.
    const error = thrown instanceof Error ? thrown : new Error(String(thrown));
    if (isNetworkError(error)) return mainLogger.warn(`A "${error.message}" error occurred, but we will ignore it.`);

    mainLogger.error(`An uncaught exception occurred: ${error.message}`, error);
    if (isEnding) return;
    // Set before the wait, so an error raised while the box is open does not open another.
    isEnding = true;
    await host.showErrorBox(FATAL_ERROR_TEXT);
    await host.quit(1);
  });
}
