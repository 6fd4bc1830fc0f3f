import { Map, type MapOf } from 'immutable';
import type { Action } from '#common/actions/actionTypes.ts';
import { enableReducerBatching, isBatchReducer, markBatchReducer } from './batching.ts';

/** A reducer names only the actions that it handles, though it is called with all of them. */
type SliceReducer = (state: never, action: never) => unknown;

type SliceValue<Reducer> = Reducer extends (state: never, action: never) => infer Value ? Value : never;

/** The state that a record of slice reducers keeps. */
export type StateOf<Reducers> = MapOf<{ -readonly [Key in keyof Reducers]: SliceValue<Reducers[Key]> }>;

/**
 * Joins slice reducers over a persistent map. Keys without a reducer are carried over,
 * and the map stays the same object when no slice changes.
 * The slices take a batch one after another: going from slice to slice for each member costs far more.
 */
export function combineSlices<Reducers extends Record<string, SliceReducer>>(reducers: Reducers) {
  const slices = (Object.entries(reducers) as [string, (state: unknown, action: Action) => unknown][]).map(
    ([key, reducer]) => [key, isBatchReducer(reducer) ? reducer : enableReducerBatching(reducer)] as const,
  );

  return markBatchReducer((state: StateOf<Reducers> | undefined, action: Action) => {
    let nextState = (state ?? Map()) as Map<string, unknown>;

    for (const [key, reducer] of slices) {
      const value = nextState.get(key);
      const nextValue = reducer(value, action);
      if (nextValue === undefined) throw new Error(`The reducer of "${key}" returned nothing for ${action.type}`);
      if (nextValue !== value) nextState = nextState.set(key, nextValue);
    }

    return nextState as unknown as StateOf<Reducers>;
  });
}
