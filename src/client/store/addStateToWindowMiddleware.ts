import type { AppMiddleware } from './storeTypes.ts';

/** Offers a store in the console, as `_<prefix>dispatch` and `_<prefix>state`. The main store has no prefix. */
export const addStateToWindowMiddleware =
  (prefix = ''): AppMiddleware =>
  ({ dispatch, getState }) => {
    const exposeState = () => Object.assign(globalThis, { [`_${prefix}state`]: getState() });

    exposeState();
    Object.assign(globalThis, { [`_${prefix}dispatch`]: dispatch });

    return (next) => (action) => {
      const result = next(action);
      exposeState();
      return result;
    };
  };
