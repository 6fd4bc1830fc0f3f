/** Ends a gesture whose edit cannot be made. The user is told why before it is thrown. */
export class RefusedEditError extends Error {}

/** The caller only has to give up its gesture. */
export function unlessRefused<Result>(run: () => Result): Result | undefined {
  try {
    return run();
  } catch (error) {
    if (error instanceof RefusedEditError) return undefined;
    throw error;
  }
}
