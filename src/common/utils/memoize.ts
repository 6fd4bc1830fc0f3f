import { deepEqual, shallowEqual } from './equality.ts';
import { isPersistent } from './persistentValues.ts';

export type ArgumentTest<Args extends readonly unknown[] = readonly unknown[]> = (
  previous: Args,
  next: Args,
) => boolean;
export type ResultTest<Result = unknown> = (a: Result, b: Result) => boolean;

export function defaultArgumentEqualityCheck(previous: readonly unknown[], next: readonly unknown[]): boolean {
  for (let index = 0; index < previous.length; index++) {
    if (previous[index] !== next[index]) return false;
  }
  return true;
}

export const argumentsAreEqual = <Args extends readonly unknown[]>(
  argumentTest: ArgumentTest<Args>,
  previous: Args | null | undefined,
  next: Args | null | undefined,
): boolean =>
  !!previous && !!next && previous.length === next.length && (previous === next || argumentTest(previous, next));

/** Remembers one call. A new result that equals the last one is dropped, so callers keep an identical value. */
export function smartQuorvineMemoize<Args extends readonly unknown[], Result>(
  compute: (...args: Args) => Result,
  argumentTest: ArgumentTest<NoInfer<Args>> = defaultArgumentEqualityCheck,
  resultTest: ResultTest<NoInfer<Result>> = shallowEqual,
): (...args: Args) => Result {
  let lastArgs: Args | undefined;
  let lastResult: Result;

  const equalsLastResult = (result: Result) => {
    if (!result || !lastResult) return false;
    return isPersistent(result) ? result.equals(lastResult) : resultTest(lastResult, result);
  };

  return (...args) => {
    if (argumentsAreEqual(argumentTest, lastArgs, args)) return lastResult;
    const result = compute(...args);
    // The arguments are kept only now: a call that threw must not be answered with an older call's result next time.
    lastArgs = args;
    if (result !== lastResult && !equalsLastResult(result)) lastResult = result;
    return lastResult;
  };
}

/** Remembers results for records that are never changed in place. */
export function memoizeByRecord<Item extends object, Result>(compute: (record: Item) => Result) {
  const results = new WeakMap<Item, { result: Result }>();
  return (record: Item): Result => {
    let known = results.get(record);
    if (!known) {
      known = { result: compute(record) };
      results.set(record, known);
    }
    return known.result;
  };
}

/** Always calls the function, but hands out the previous result while the new one equals it. */
export function memoizeResult<Args extends unknown[], Result>(
  compute: (...args: Args) => Result,
  resultTest: ResultTest<NoInfer<Result>> = shallowEqual,
): (...args: Args) => Result {
  let kept: Result;
  return (...args) => {
    const result = compute(...args);
    if (!result || !kept || !resultTest(result, kept)) kept = result;
    return kept;
  };
}

export const memoizeResultShallow = <Args extends unknown[], Result>(compute: (...args: Args) => Result) =>
  memoizeResult(compute, shallowEqual);

export const memoizeResultDeep = <Args extends unknown[], Result>(compute: (...args: Args) => Result) =>
  memoizeResult(compute, deepEqual);
