import { PlatformFormFactor, QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import type { RootState } from '../store/storeTypes.ts';
import { isScreenLandscape } from './platformScreenOrientationUtils.ts';

export const getPlatformDetailsSelector = (state: RootState) => state.get('platform');

export const getApplicationTypeSelector = (state: RootState) => getPlatformDetailsSelector(state).appType;
export const getQuorvineApplicationModeSelector = (state: RootState) => getPlatformDetailsSelector(state).appMode;
export const getPlatformTypeSelector = (state: RootState) => getPlatformDetailsSelector(state).type;
export const getPlatformFormFactorSelector = (state: RootState) => getPlatformDetailsSelector(state).formFactor;
export const getPlatformOperatingSystemSelector = (state: RootState) => getPlatformDetailsSelector(state).os;
export const getCapacitorPlatformSelector = (state: RootState) => getPlatformDetailsSelector(state).capacitorPlatform;
export const getUserAgentSelector = (state: RootState) => getPlatformDetailsSelector(state).userAgent;
export const getBrowserEngineSelector = (state: RootState) => getPlatformDetailsSelector(state).browserEngine;
export const selectAppVersion = (state: RootState) => getPlatformDetailsSelector(state).appVersion;
export const selectAppBuild = (state: RootState) => getPlatformDetailsSelector(state).appBuild;
export const getApplicationPlatformSelector = (state: RootState) =>
  getPlatformDetailsSelector(state).applicationPlatform;
export const selectScreenOrientation = (state: RootState) => getPlatformDetailsSelector(state).screenOrientation;
export const getPlatformFeaturesSelector = (state: RootState) => getPlatformDetailsSelector(state).features;

/** On Linux the application type does not tell. */
export const selectIsPwa = (state: RootState) => state.get('app').get('pwaApp')?.get('isPwa') ?? false;
export const selectIsMobileAppMode = (state: RootState) =>
  getQuorvineApplicationModeSelector(state) === QuorvineApplicationMode.mobile;
export const selectIsDesktopAppMode = (state: RootState) =>
  getQuorvineApplicationModeSelector(state) === QuorvineApplicationMode.desktop;
export const selectIsTabletFormFactor = (state: RootState) =>
  getPlatformFormFactorSelector(state) === PlatformFormFactor.tablet;
export const selectIsScreenLandscape = (state: RootState) => isScreenLandscape(selectScreenOrientation(state));
export const getIsTouchSelector = (state: RootState) => getPlatformFeaturesSelector(state).isTouch;

export const selectIsMobileOrTablet = (state: RootState) =>
  selectIsMobileAppMode(state) || selectIsTabletFormFactor(state);
