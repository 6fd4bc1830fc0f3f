import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUser } from './currentUserSelector.ts';

const DEFAULT_LOCALE = 'en-US';

// Some systems report a language, such as "en-US@posix", that the formatters refuse.
const isLocaleTag = (tag?: string) => /^[a-z]{2,3}(-[a-z]{4})?(-[a-z]{2}|-\d{3})?$/i.test(tag ?? '');

/** How this user writes numbers and dates: as chosen, else as the browser does. */
export const getCurrentUserLocale = (state: RootState) =>
  [getUserSetting(getCurrentUser(state), 'languagePreference'), globalThis.navigator?.language].find(isLocaleTag) ??
  DEFAULT_LOCALE;

export const getCurrentUserCurrency = (state: RootState) =>
  getUserSetting(getCurrentUser(state), 'currencyPreference') || undefined;
