/** The platform can name and format any locale, but has no list of them. */
const REGIONS_BY_LANGUAGE = {
  af: 'ZA',
  am: 'ET',
  ar: 'AE DZ EG IQ JO KW LB MA QA SA TN',
  az: 'AZ',
  be: 'BY',
  bg: 'BG',
  bn: 'BD IN',
  bs: 'BA',
  ca: 'ES',
  cs: 'CZ',
  cy: 'GB',
  da: 'DK',
  de: 'AT BE CH DE LI LU',
  el: 'CY GR',
  en: 'AU CA GB HK IE IN KE MY NG NZ PH SG US ZA',
  es: 'AR BO CL CO CR DO EC ES GT MX PA PE PR PY US UY VE',
  et: 'EE',
  fa: 'IR',
  fi: 'FI',
  fil: 'PH',
  fr: 'BE CA CH FR LU MA SN',
  gu: 'IN',
  he: 'IL',
  hi: 'IN',
  hr: 'HR',
  hu: 'HU',
  id: 'ID',
  is: 'IS',
  it: 'CH IT',
  ja: 'JP',
  kk: 'KZ',
  kn: 'IN',
  ko: 'KR',
  lt: 'LT',
  lv: 'LV',
  mk: 'MK',
  ml: 'IN',
  mr: 'IN',
  ms: 'MY',
  nb: 'NO',
  nl: 'BE NL',
  pl: 'PL',
  pt: 'AO BR PT',
  ro: 'MD RO',
  ru: 'RU',
  sk: 'SK',
  sl: 'SI',
  sq: 'AL',
  sr: 'RS',
  sv: 'FI SE',
  sw: 'KE TZ',
  ta: 'IN',
  te: 'IN',
  th: 'TH',
  tr: 'TR',
  uk: 'UA',
  ur: 'PK',
  uz: 'UZ',
  vi: 'VN',
  zh: 'CN HK SG TW',
};

/** Such as "German (Austria)", told in the language `locale`. */
function describe(language: string, region: string, locale: string) {
  const name = (type: 'language' | 'region', code: string) => new Intl.DisplayNames(locale, { type }).of(code);
  return `${name('language', language)} (${name('region', region)})`;
}

function toOption(language: string, region: string) {
  const labels = new Set([describe(language, region, 'en'), describe(language, region, language)]);
  return { id: `${language}-${region}`, name: [...labels].join(' - ') };
}

/** Those that this platform has formats for, after the one that leaves the choice to the browser. */
export function getLanguageOptions() {
  const options = Object.entries(REGIONS_BY_LANGUAGE)
    .filter(([language]) => Intl.DateTimeFormat.supportedLocalesOf(language).length > 0)
    .flatMap(([language, regions]) => regions.split(' ').map((region) => toOption(language, region)))
    .sort((a, b) => a.name.localeCompare(b.name, 'en'));
  return [{ id: '', name: `Use browser language (${navigator.language})` }, ...options];
}
