import type { RootState } from '../../store/storeTypes.ts';

export const appIsRefreshingCurrentBoardSelector = (state: RootState) =>
  state.get('app').get('serverReconnection').get('isRefreshingCurrentBoard');
