import { getUtmDataFromHref } from '#client/analytics/utmClientUtils.ts';
import { isDesktopApp } from '#client/platform/platformDetailsUtils.ts';
import { withQuery } from '#client/routing/locationUtils.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';

/** Hands on the campaign that brought the visitor. */
export const buildPublicSiteUrl = (platformDetails: Parameters<typeof isDesktopApp>[0]) =>
  withQuery(
    getClientConfig().marketingUrl ?? '/site',
    isDesktopApp(platformDetails) ? undefined : getUtmDataFromHref(window.location.href),
  );
