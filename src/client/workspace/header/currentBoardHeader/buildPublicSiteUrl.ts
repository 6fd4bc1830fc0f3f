import { getUtmDataFromHref } from '../../../analytics/utmClientUtils.ts';
import { isDesktopApp } from '../../../platform/platformDetailsUtils.ts';
import { withQuery } from '../../../routing/locationUtils.ts';
import { getClientConfig } from '../../../utils/getClientConfig.ts';

/** Hands on the campaign that brought the visitor. */
export const buildPublicSiteUrl = (platformDetails: Parameters<typeof isDesktopApp>[0]) =>
  withQuery(
    getClientConfig().marketingUrl ?? '/site',
    isDesktopApp(platformDetails) ? undefined : getUtmDataFromHref(window.location.href),
  );
