import { isPlatformNativeApp } from '#client/platform/platformDetailsUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import {
  DEFAULT_PRIMARY_TOOLS,
  DEFAULT_PRIMARY_TOOLS_TOUCH,
  type PrimaryTools,
} from '../config/primaryToolsConstants.ts';
import type { ToolbarUser } from '../toolbarTypes.ts';

const isNativeApp = isPlatformNativeApp(platformSingleton);
const defaultTools = isNativeApp ? DEFAULT_PRIMARY_TOOLS_TOUCH : DEFAULT_PRIMARY_TOOLS;

export const PRIMARY_TOOLS_SETTING = isNativeApp ? 'primaryToolsTouch' : 'primaryTools';

export const getHasToolPreferenceEnabled = (preferences: PrimaryTools | undefined, key: string) =>
  preferences?.[key] === true;

const getPrimaryToolPreference = (user: ToolbarUser): PrimaryTools | undefined =>
  getUserSetting(user, PRIMARY_TOOLS_SETTING);

export const getUserPrimaryElementTools = (user: ToolbarUser): PrimaryTools => ({
  ...defaultTools,
  ...getPrimaryToolPreference(user),
});
