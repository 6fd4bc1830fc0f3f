import { appendFileSync, renameSync, statSync } from 'node:fs';
import { format } from 'node:util';

const MAX_FILE_SIZE = 1024 * 1024;

let logFile: string | undefined;

/** A file that has grown large is kept for one more round. */
export function startLogFile(file: string) {
  if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > MAX_FILE_SIZE) renameSync(file, `${file}.old`);
  logFile = file;
}

/** The fields of an error are left out: those of a failed request hold the token and what people wrote. */
const describe = (detail: unknown) => (detail instanceof Error ? (detail.stack ?? detail.message) : detail);

const createWriter =
  (level: 'error' | 'warn' | 'info') =>
  (message: string, ...details: unknown[]) => {
    const text = format('%s', message, ...details.map(describe));
    console[level](text);
    try {
      if (logFile) appendFileSync(logFile, `${new Date().toISOString()} [${level}] ${text}\n`, { mode: 0o600 });
    } catch {
      // A full disk must not turn a log entry into a crash; the console has it.
    }
  };

export const mainLogger = { error: createWriter('error'), warn: createWriter('warn'), info: createWriter('info') };
