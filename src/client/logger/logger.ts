import { LogLevel } from './loggerConstants.ts';
import { getChannelLogLevel, getGlobalLogLevel } from './loggerUtils.ts';

const OPERATION_LEVELS = {
  error: LogLevel.ERROR,
  warn: LogLevel.WARN,
  info: LogLevel.INFO,
  log: LogLevel.INFO,
  debug: LogLevel.FINE,
} as const;

export type LogOperation = keyof typeof OPERATION_LEVELS;
type Logger = Record<LogOperation, (message: string, ...details: unknown[]) => void>;

let output: Logger = console;

/** The shell sends the log to a file instead of the console. */
export function setLogOutput(next: Logger) {
  output = next;
}

// The level is asked for at each entry: channels are made at load, before the debug settings are read.
function createLevelledLogger(getLevel: () => number, prefix = ''): Logger {
  const writer =
    (operation: LogOperation) =>
    (message: string, ...details: unknown[]) => {
      if (OPERATION_LEVELS[operation] <= getLevel()) output[operation](prefix + message, ...details);
    };
  return {
    error: writer('error'),
    warn: writer('warn'),
    info: writer('info'),
    log: writer('log'),
    debug: writer('debug'),
  };
}

/** Prints only errors until local storage asks for more: "quorvine.debug.logs" or "quorvine.debug.logs.<channel>". */
export const logger = {
  ...createLevelledLogger(getGlobalLogLevel),
  createChannel: (name: string) => createLevelledLogger(() => getChannelLogLevel(name), `[${name}] `),
};
