/** For work that nobody waits for: a failure is logged, and the service goes on. */
export function attempt<Result>(name: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    console.error(`${name}:`, error);
    return undefined;
  }
}

/** Does the work now and once in every period. Answers the function that ends it. */
export function repeat(name: string, period: number, work: () => void) {
  attempt(name, work);
  const timer = setInterval(attempt, period, name, work).unref();
  return () => clearInterval(timer);
}
