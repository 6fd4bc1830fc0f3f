import { parseQuery } from '../routing/locationUtils.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

/** Of these names, the first that a host contains counts. */
const ORGANIC_REFERRERS = ['google', 'bing', 'yahoo'];

const buildUtmData = (utm_medium: string, utm_source: string) => ({ utm_medium, utm_source });

/** The campaign that the address names. An advertisement's click id outranks the other fields. */
export function getUtmDataFromHref(href: string) {
  const { gclid, utm_medium, utm_source } = parseQuery(new URL(href).search);
  if (gclid !== undefined) return buildUtmData('cpc', 'google');
  return utm_medium && utm_source ? { utm_medium, utm_source } : undefined;
}

/** Whoever comes from our own pages was not sent by anybody. */
function isBlacklistedReferrer(host: string) {
  const { marketingUrl } = getClientConfig();
  return !!marketingUrl && URL.canParse(marketingUrl) && host.includes(new URL(marketingUrl).hostname);
}

/** What the referring page says of how a visitor came. An app or a private window may leave none. */
export function getUtmDataFromReferrer(referrer: string) {
  const host = URL.canParse(referrer) ? new URL(referrer).hostname : '';
  if (!host || isBlacklistedReferrer(host)) return undefined;
  const searchEngine = ORGANIC_REFERRERS.find((name) => host.includes(name));
  return searchEngine ? buildUtmData('organic', searchEngine) : buildUtmData('referral', host);
}

export const getUtmData = (href: string, referrer: string) =>
  getUtmDataFromHref(href) ?? getUtmDataFromReferrer(referrer);
