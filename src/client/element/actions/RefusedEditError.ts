/** This error ends a gesture whose edit cannot be made. The user is told why before it is thrown. */
export class RefusedEditError extends Error {}

/** Runs a gesture. When its edit is refused, the caller only has to give up. */
export function unlessRefused<Result>(run: () => Result): Result | undefined {
  try {
    return run();
  } catch (error) {
    if (error instanceof RefusedEditError) return undefined;
    throw error;
  }
}
