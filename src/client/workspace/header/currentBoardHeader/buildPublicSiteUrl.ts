import { isDesktopApp } from '../../../platform/platformDetailsUtils.ts';
import { parseQuery, withQuery } from '../../../routing/locationUtils.ts';
import { getClientConfig } from '../../../utils/getClientConfig.ts';

function getUtmDataFromHref(href: string) {
  const { gclid, utm_medium, utm_source } = parseQuery(new URL(href).search);
  if (gclid) return { utm_medium: 'cpc', utm_source: 'google' };
  return utm_medium && utm_source ? { utm_medium, utm_source } : undefined;
}

/** Hands on the campaign that brought the visitor. */
export const buildPublicSiteUrl = (platformDetails: Parameters<typeof isDesktopApp>[0]) =>
  withQuery(
    getClientConfig().marketingUrl ?? '/site',
    isDesktopApp(platformDetails) ? undefined : getUtmDataFromHref(window.location.href),
  );
