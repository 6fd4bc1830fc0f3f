import { AUTOUPDATE_STATE } from '#common/electron/electronConstants.ts';
import type { ElectronState } from '../reducers/electronReducer.ts';
import type { RootState } from '../store/storeTypes.ts';

/** Only the desktop application has this slice. */
const getSlice = (state: RootState): ElectronState | undefined => state.get('app').get('electron');

export const electronAppVersionSelector = (state: RootState) => getSlice(state)?.get('appVersion');
export const getAutoUpdateState = (state: RootState) => getSlice(state)?.get('autoUpdate');
export const getIsUpdateReady = (state: RootState) => getAutoUpdateState(state) === AUTOUPDATE_STATE.READY;
export const getUpdatePercent = (state: RootState) =>
  Math.round(getSlice(state)?.get('autoUpdateProgress')?.get('percent') ?? 0);
