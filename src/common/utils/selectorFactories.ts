import { deepEqual, shallowEqual } from './equality.ts';
import { type ArgumentTest, defaultArgumentEqualityCheck, type ResultTest, smartQuorvineMemoize } from './memoize.ts';

type InputSelector = (...args: never[]) => unknown;

type InputResults<Inputs extends readonly InputSelector[]> = {
  [Index in keyof Inputs]: ReturnType<Inputs[Index]>;
};

/** The arguments that satisfy every input selector at once. */
type SelectorArgs<Input> = [Input] extends [(state: infer State, props: infer Props, extra: infer Extra) => unknown]
  ? undefined extends Extra
    ? undefined extends Props
      ? [state: State, props?: Props, extra?: Extra]
      : [state: State, props: Props, extra?: Extra]
    : [state: State, props: Props, extra: Extra]
  : never;

type SelectorFactory = <Inputs extends InputSelector[], Result>(
  ...functions: [...inputs: Inputs, combine: (...results: InputResults<Inputs>) => Result]
) => (...args: SelectorArgs<Inputs[number]>) => Result;

type UntypedFunction = (...args: readonly unknown[]) => unknown;

function createSelectorFactory<Results extends readonly unknown[]>(
  argumentTest: ArgumentTest<Results>,
  resultTest: ResultTest,
): SelectorFactory {
  const createSelector = (...functions: UntypedFunction[]) => {
    const inputs = functions.slice(0, -1);
    const combine = smartQuorvineMemoize(functions.at(-1) as UntypedFunction, argumentTest as ArgumentTest, resultTest);
    return (...args: unknown[]) => combine(...inputs.map((input) => input(...args)));
  };
  return createSelector as SelectorFactory;
}

/** The test receives the previous and the new results of all input selectors, as two lists. */
export const createCustomEqualShallowSelector = <Results extends readonly unknown[]>(
  argumentTest: ArgumentTest<Results>,
) => createSelectorFactory(argumentTest, shallowEqual);

export const createCustomEqualDeepSelector = <Results extends readonly unknown[]>(
  argumentTest: ArgumentTest<Results>,
) => createSelectorFactory(argumentTest, deepEqual);

export const createShallowSelector = createCustomEqualShallowSelector(defaultArgumentEqualityCheck);

export const createDeepSelector = createCustomEqualDeepSelector(defaultArgumentEqualityCheck);
