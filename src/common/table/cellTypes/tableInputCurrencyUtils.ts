import { escapeRegExp, memoize } from 'es-toolkit';
import type { InputSettings } from '../tableTypes.ts';
import { DEFAULT_CURRENCY } from './cellTypeDefinitions.ts';

/** Symbols that several currencies share. */
const duplicateSymbolsMap = { $: 'USD', '£': 'GBP', kr: 'SEK', '¥': 'JPY', '₩': 'KRW', Rs: 'PKR' };

const getSymbolFromCurrencyCode = (currency = DEFAULT_CURRENCY) =>
  (0)
    .toLocaleString('en-US', { style: 'currency', currency, currencyDisplay: 'narrowSymbol', maximumFractionDigits: 0 })
    .replace(/\d/g, '')
    .trim();

/** The codes that count like symbols, beside that of the default currency. "TOP 10" has nothing to do with Tonga. */
const COMMON_CODES = ['CHF', 'EUR', 'GBP', 'USD'];
const getCodes = (defaultCurrency?: string) => (defaultCurrency ? [...COMMON_CODES, defaultCurrency] : COMMON_CODES);

/** Other codes are no symbols, and neither are single letters: "Q1" and "5K" are hardly ever amounts. */
const isDistinctSymbol = (symbol: string) => !/^([A-Za-z]|[A-Z]{3,})$/.test(symbol);

const getCurrencySymbolMap = memoize((defaultCurrency: string | undefined) => {
  const codes = getCodes(defaultCurrency).map((code) => [code, code] as const);
  const currencies = new Map([...Object.entries(duplicateSymbolsMap), ...codes]);
  for (const code of Intl.supportedValuesOf('currency')) {
    const symbol = getSymbolFromCurrencyCode(code);
    if (isDistinctSymbol(symbol) && !currencies.has(symbol)) currencies.set(symbol, code);
  }
  if (defaultCurrency) currencies.set(getSymbolFromCurrencyCode(defaultCurrency), defaultCurrency);
  // Indians write it too, beside their own "₹".
  if (defaultCurrency === 'INR') currencies.set('Rs', defaultCurrency);
  return currencies;
});

/** It belongs to the symbol and begins no decimals: "Rs. 100" is a hundred. Where it groups digits, it is a comma by now. */
const ABBREVIATION_STOP = /(?<=\p{L}\p{Ll})[.,]$/u;

/** Looks at both ends of the text, for the longest symbol first. */
export function getCurrencyFromString(text: string, defaultCurrency?: string) {
  // Building the map takes a while, and most texts that get here are bare numbers.
  if (/^[\d.,+-]*$/.test(text)) return undefined;

  const currencies = getCurrencySymbolMap(defaultCurrency);
  const unsigned = text.replace(/^-/, '');
  for (const currencySymbol of [5, 4, 3, 2, 1].flatMap((length) => [
    unsigned.slice(0, length),
    unsigned.slice(-length),
  ])) {
    const currency = currencies.get(currencySymbol.replace(ABBREVIATION_STOP, ''));
    if (currency) return { currencySymbol, currency };
  }
  return undefined;
}

export const stripCurrencySymbols = (text: string, defaultCurrency?: string) =>
  text.replace(getCurrencyFromString(text, defaultCurrency)?.currencySymbol ?? '', '');

/** Symbols that only this locale writes for a common currency or the default one, such as "US$", with the code. */
const getLocalSymbols = memoize(
  ({ locale, currency: defaultCurrency }: InputSettings) =>
    getCodes(defaultCurrency).flatMap((currency) => {
      const parts = new Intl.NumberFormat(locale, { style: 'currency', currency }).formatToParts(0);
      const symbol = parts.find(({ type }) => type === 'currency')?.value ?? '';
      if (getCurrencySymbolMap(defaultCurrency).has(symbol)) return [];
      // People leave out the last stop of an abbreviation. A symbol such as "D" is no part of "USD".
      const bare = escapeRegExp(symbol.replace(/\.$/, ''));
      return [{ pattern: new RegExp(`(?<!\\p{L})${bare}\\.?(?!\\p{L})`, 'u'), currency }];
    }),
  { getCacheKey: ({ locale, currency }) => `${locale} ${currency}` },
);

export const writeCurrencyCodes = (text: string, settings: InputSettings) =>
  /\p{L}/u.test(text)
    ? getLocalSymbols(settings).reduce((written, { pattern, currency }) => written.replace(pattern, currency), text)
    : text;
