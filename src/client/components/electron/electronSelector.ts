import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const getIsElectronSelector = (state: RootState) => isDesktopApp(getPlatformDetailsSelector(state));
