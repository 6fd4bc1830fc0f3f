import {
  applyMiddleware,
  legacy_createStore as createStore,
  type Middleware,
  type Store,
  type StoreEnhancer,
} from 'redux';
import { wrappedRootReducer } from '../reducers/index.ts';
import type { AppDispatch, AppMiddleware, RootState } from './storeTypes.ts';

export type AppStore = { dispatch: AppDispatch } & Store<RootState>;

/** A store over the root reducer. `initialState` may lack slices: they start from their own initial values. */
export const createAppStore = (
  middleware: AppMiddleware[],
  initialState?: RootState,
  enhance = (enhancer: StoreEnhancer) => enhancer,
) =>
  createStore(wrappedRootReducer, initialState, enhance(applyMiddleware(...(middleware as Middleware[])))) as AppStore;
