const describeCurrency = (names: Intl.DisplayNames, code: string) => `${names.of(code)} (${code})`;
const getCurrencyNames = (locale?: string) => new Intl.DisplayNames(locale, { type: 'currency' });

export const getCurrencyDisplayName = (code: string | null | undefined, locale?: string) =>
  code ? describeCurrency(getCurrencyNames(locale), code) : '';

/** The currencies in the alphabetical order of the locale. */
export function getCurrencyList(locale?: string) {
  const names = getCurrencyNames(locale);
  const { compare } = new Intl.Collator(locale);
  return Intl.supportedValuesOf('currency')
    .map((id) => ({ id, name: describeCurrency(names, id) }))
    .sort((a, b) => compare(a.name, b.name));
}
