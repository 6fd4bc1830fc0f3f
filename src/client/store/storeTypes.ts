import type { MapOf } from 'immutable';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import type { TiptapEditorStore } from '../components/documentEditor/store/configureTiptapEditorStore.ts';
import type { MeasurementsStore } from '../components/measurementsStore/configureMeasurementsStore.ts';
import type { RootState } from '../reducers/index.ts';

export type { RootState };

type FieldsOf<State> = State extends MapOf<infer Fields> ? Fields : never;

/** Where a slice of the state stands. */
export type SlicePath = [keyof FieldsOf<RootState>] | ['app', keyof FieldsOf<FieldsOf<RootState>['app']>];

/** The side stores that a thunk receives as its third argument, by name. Only the window has them. */
export type ThunkArg = { measurementsStore?: MeasurementsStore; nodeEditorStore?: TiptapEditorStore };

export type GetState = () => RootState;

export type AppThunk<Result = void> = (dispatch: AppDispatch, getState: GetState, thunkArg: ThunkArg) => Result;

export type AppDispatch = {
  <Result>(thunk: AppThunk<Result>): Result;
  <A extends Action>(action: A): A;
  <A extends Action, Result>(action: A | AppThunk<Result>): A | Result;
};

export type AppMiddlewareApi = { dispatch: AppDispatch; getState: GetState };

/** Hands an action record to the rest of the chain. */
export type Next = <A extends Action>(action: A) => unknown;

/** Thunks are run at the head of the chain, so a middleware only meets records. */
export type AppMiddleware = (store: AppMiddlewareApi) => (next: Next) => (action: AppAction) => unknown;
