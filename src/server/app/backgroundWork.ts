import { isWriteFailure, noteWriteFailure } from '../database/database.ts';

/** Whether there is no room for a file. */
export const isDiskFull = (error: unknown): error is Error =>
  error instanceof Error && 'code' in error && ['ENOSPC', 'EDQUOT'].includes(String(error.code));

export function logFailure(name: string, error: unknown) {
  if (isDiskFull(error) || isWriteFailure(error)) noteWriteFailure(error);
  else console.error(`${name}:`, error);
}

/** For work that nobody waits for: a failure is logged, and the service goes on. */
export function attempt<Result>(name: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    logFailure(name, error);
    return undefined;
  }
}

/** Does the work now and once in every period. Answers the function that ends it. */
export function repeat(name: string, period: number, work: () => void) {
  attempt(name, work);
  const timer = setInterval(attempt, period, name, work).unref();
  return () => clearInterval(timer);
}
