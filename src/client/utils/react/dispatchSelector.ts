import type { AppThunk, RootState } from '../../store/storeTypes.ts';

/** Lets code that holds only `dispatch` read a selector. */
export const dispatchSelector =
  <Result, Props = void>(selector: (state: RootState, props: Props) => Result) =>
  (props: Props): AppThunk<Result> =>
  (_dispatch, getState) =>
    selector(getState(), props);
