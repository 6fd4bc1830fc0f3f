import regionsByLanguage from './localeRegions.json';

/** Such as "German (Austria)", told in the language `locale`. */
function describe(language: string, region: string, locale: string) {
  const name = (type: 'language' | 'region', code: string) => new Intl.DisplayNames(locale, { type }).of(code);
  return `${name('language', language)} (${name('region', region)})`;
}

function toOption(language: string, region: string) {
  const labels = new Set([describe(language, region, 'en'), describe(language, region, language)]);
  return { id: `${language}-${region}`, name: [...labels].join(' - ') };
}

/** The languages that this platform has formats for, after the entry that leaves the choice to the browser. */
export function getLanguageOptions() {
  const options = Object.entries(regionsByLanguage)
    .filter(([language]) => Intl.DateTimeFormat.supportedLocalesOf(language).length > 0)
    .flatMap(([language, regions]) => regions.split(' ').map((region) => toOption(language, region)))
    .sort((a, b) => a.name.localeCompare(b.name, 'en'));
  return [{ id: '', name: `Use browser language (${navigator.language})` }, ...options];
}
