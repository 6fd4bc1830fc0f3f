import type { ComponentType } from 'react';
import { isDebugEnabledSelector } from '#client/debug/debugStateSelector.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { AccountAppearanceSettings } from './appearance/AccountAppearanceSettings.tsx';
import { AccountDebugSettings } from './debug/AccountDebugSettings.tsx';
import { AccountDeletion } from './details/AccountDeletion.tsx';
import { AccountDetailsSettings } from './details/AccountDetailsSettings.tsx';
import { AccountNotificationSettings } from './notifications/AccountNotificationSettings.tsx';
import { AccountLocalisationSettings } from './preferences/AccountLocalisationSettings.tsx';
import { AccountPreferencesSettings } from './preferences/AccountPreferencesSettings.tsx';
import { AccountPrivacySettings } from './preferences/AccountPrivacySettings.tsx';
import { AccountToolbarSettings } from './toolbarOptions/AccountToolbarSettings.tsx';

export type AccountPage = {
  path: string;
  component: ComponentType;
  /** The page's entry in the menu. A page without one is reached by its address. */
  name?: string;
  isListed?: (state: RootState) => boolean;
};

const { ACCOUNT, ACCOUNT_SETTINGS, ACCOUNT_DELETION, ACCOUNT_NOTIFICATIONS } = ROUTE_PATHS;

export const ACCOUNT_PAGES: readonly AccountPage[] = [
  { path: ACCOUNT_SETTINGS, name: 'Account', component: AccountDetailsSettings },
  { path: ACCOUNT_DELETION, component: AccountDeletion },
  { path: ACCOUNT_NOTIFICATIONS, name: 'Emails & notifications', component: AccountNotificationSettings },
  { path: `${ACCOUNT}/appearance`, name: 'Appearance', component: AccountAppearanceSettings },
  { path: `${ACCOUNT}/preferences`, name: 'Preferences', component: AccountPreferencesSettings },
  {
    path: `${ACCOUNT}/toolbar`,
    name: 'Toolbar',
    component: AccountToolbarSettings,
    isListed: (state) => !selectIsMobileAppMode(state),
  },
  { path: `${ACCOUNT}/localization`, name: 'Localization', component: AccountLocalisationSettings },
  { path: `${ACCOUNT}/privacy`, name: 'Privacy', component: AccountPrivacySettings },
  { path: `${ACCOUNT}/debug`, name: 'Debug', component: AccountDebugSettings, isListed: isDebugEnabledSelector },
];
