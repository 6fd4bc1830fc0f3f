import { parseQuery } from '../routing/locationUtils.ts';

/** The campaign that the address names. An advertisement's click id outranks the other fields. */
export function getUtmDataFromHref(href: string) {
  const { gclid, utm_medium, utm_source } = parseQuery(new URL(href).search);
  if (gclid !== undefined) return { utm_medium: 'cpc', utm_source: 'google' };
  return utm_medium && utm_source ? { utm_medium, utm_source } : undefined;
}
