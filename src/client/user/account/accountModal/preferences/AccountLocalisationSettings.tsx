/*
 * Lets the user pick a locale and a default currency, and shows a date and an amount formatted
 * with them. Both choices are dispatched with `saveSettings` and come back through the selectors,
 * so the selects and the sample follow the store, not a local draft. A change is also reported to
 * analytics.
 */
import { useMemo, useState } from 'react';
import { withAnalytics } from '#client/analytics/analyticsGateway.ts';
import { FormRow } from '#client/components/form/FormRow.tsx';
import { SimpleSelectInput } from '#client/components/form/fields/SimpleSelectInput.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getLanguagePreference } from '#client/user/currentUserSelector.ts';
import { getCurrentUserCurrency, getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { getCurrencyList } from '#client/utils/currencyUtils.ts';
import { saveSettings } from '../../accountActions.ts';
import { SettingsPage } from '../settingsParts/SettingsPage.tsx';
import { getLanguageOptions } from './languageOptions.ts';

const DEFAULT_CURRENCY = 'USD';
/**
 * Has thousands and a fraction, so that the sample shows both separators: `en-US` with USD gives
 * $1,234.50, and `de-DE` with EUR gives 1.234,50 €.
 */
const SAMPLE_AMOUNT = 1234.5;

export function AccountLocalisationSettings() {
  const dispatch = useAppDispatch();
  // The stored choice, which may be absent, drives the select. Formatting uses `locale` below,
  // which comes from a selector of its own.
  const language = useAppSelector(getLanguagePreference) ?? '';
  const locale = useAppSelector(getCurrentUserLocale);
  const currency = useAppSelector(getCurrentUserCurrency) ?? DEFAULT_CURRENCY;
  // The function itself is passed as the initializer, so the list is built once on mount. Calling
  // it on every render would be costly, as it creates four `Intl.DisplayNames` objects for an
  // option.
  const [languages] = useState(getLanguageOptions);
  // The list is made for a locale, so it is rebuilt when a new language choice changes that.
  const currencies = useMemo(() => getCurrencyList(locale), [locale]);

  // The event is reported right after the dispatch, without waiting for the outcome of the save.
  function setLanguage(value: string) {
    dispatch(saveSettings({ languagePreference: value }));
    withAnalytics(({ events }) => events.preferenceSet('LANGUAGE_PREFERENCE', value));
  }

  function setCurrency(value: string) {
    dispatch(saveSettings({ currencyPreference: value }));
    withAnalytics(({ events }) => events.preferenceSet('CURRENCY_PREFERENCE', value));
  }

  return (
    <SettingsPage title="Localization" className="AccountLocalisationSettings">
      <FormRow className="SettingsSelectRow" name="language" label="Number, currency & date format">
        <SimpleSelectInput
          id="language"
          options={languages}
          value={language}
          onChange={(event) => setLanguage(event.target.value)}
        />
      </FormRow>
      <FormRow className="SettingsSelectRow" name="currency" label="Default currency">
        <SimpleSelectInput
          id="currency"
          options={currencies}
          value={currency}
          onChange={(event) => setCurrency(event.target.value)}
        />
      </FormRow>
      <p className="secondary-text">
        For example: <bdi>{new Date().toLocaleDateString(locale)}</bdi> and{' '}
        <bdi>{SAMPLE_AMOUNT.toLocaleString(locale, { style: 'currency', currency })}</bdi>
      </p>
    </SettingsPage>
  );
}
