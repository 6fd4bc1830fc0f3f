import { appendFileSync, renameSync, statSync } from 'node:fs';
import { format } from 'node:util';
import { mapValues } from 'es-toolkit';
import { reportLogEntry } from './errorReporter.ts';

const MAX_FILE_SIZE = 1024 * 1024;

let logFile: string | undefined;

/** A file that has grown large is kept for one more round. */
export function startLogFile(file: string) {
  if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > MAX_FILE_SIZE) renameSync(file, `${file}.old`);
  logFile = file;
}

const SECRET = /(?<=Bearer |tokens?=)[^\s&"']+|eyJ[\w-]+\.[\w-]+\.[\w-]+/gi;

/** What an error report says of a failure, apart from what was sent or refused. */
const SAFE_FIELDS = ['code', 'message', 'stack', 'method', 'apiUrl', 'status'];

/** The fields of errors and records are left out: they hold tokens and what people wrote. */
function describe(detail: unknown): unknown {
  if (detail instanceof Error) return detail.stack ?? detail.message;
  if (Array.isArray(detail)) return detail.map(describe);
  if (typeof detail !== 'object' || detail === null) return detail;
  return mapValues(detail as Record<string, unknown>, (value, key) =>
    SAFE_FIELDS.includes(key) ? describe(value) : '…',
  );
}

const createWriter =
  (level: 'error' | 'warn' | 'info') =>
  (message: string, ...details: unknown[]) => {
    const text = format('%s', message, ...details.map(describe)).replace(SECRET, '…');
    console[level](text);
    if (level !== 'info') reportLogEntry(level === 'error' ? 'error' : 'warning', text);
    try {
      if (logFile) appendFileSync(logFile, `${new Date().toISOString()} [${level}] ${text}\n`, { mode: 0o600 });
    } catch {
      // A full disk must not turn a log entry into a crash; the console has it.
    }
  };

export const mainLogger = { error: createWriter('error'), warn: createWriter('warn'), info: createWriter('info') };
