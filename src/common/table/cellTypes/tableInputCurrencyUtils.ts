import { memoize } from 'es-toolkit';
import { DEFAULT_CURRENCY } from './cellTypeDefinitions.ts';

/** Symbols that several currencies share. */
const duplicateSymbolsMap = { $: 'USD', '£': 'GBP', kr: 'SEK', '¥': 'JPY', '₩': 'KRW', Rs: 'PKR' };

const getSymbolFromCurrencyCode = (currency = DEFAULT_CURRENCY) =>
  (0)
    .toLocaleString('en-US', { style: 'currency', currency, currencyDisplay: 'narrowSymbol', maximumFractionDigits: 0 })
    .replace(/\d/g, '')
    .trim();

/** Codes are no symbols, and neither are single letters: "Q1" and "5K" are hardly ever amounts. */
const isDistinctSymbol = (symbol: string) => !/^([A-Za-z]|[A-Z]{3,})$/.test(symbol);

const getCurrencySymbolMap = memoize((defaultCurrency: string | undefined) => {
  const currencies = new Map(Object.entries(duplicateSymbolsMap));
  for (const code of Intl.supportedValuesOf('currency')) {
    const symbol = getSymbolFromCurrencyCode(code);
    if (isDistinctSymbol(symbol) && !currencies.has(symbol)) currencies.set(symbol, code);
  }
  if (defaultCurrency) currencies.set(getSymbolFromCurrencyCode(defaultCurrency), defaultCurrency);
  return currencies;
});

/** Looks at both ends of the text, for the longest symbol first. */
export function getCurrencyFromString(text: string, defaultCurrency?: string) {
  // Building the map takes a while, and most texts that get here are bare numbers.
  if (/^[\d.,+-]*$/.test(text)) return undefined;

  const currencies = getCurrencySymbolMap(defaultCurrency);
  const unsigned = text.replace(/^-/, '');
  for (const currencySymbol of [3, 2, 1].flatMap((length) => [unsigned.slice(0, length), unsigned.slice(-length)])) {
    const currency = currencies.get(currencySymbol);
    if (currency) return { currencySymbol, currency };
  }
  return undefined;
}

export const stripCurrencySymbols = (text: string, defaultCurrency?: string) =>
  text.replace(getCurrencyFromString(text, defaultCurrency)?.currencySymbol ?? '', '');
