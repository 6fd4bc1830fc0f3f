import { COOKIE_GROUPS } from '../app/oneTrust/oneTrustConstants.ts';
import { cookieGroupAllowed } from '../app/oneTrust/oneTrustUtils.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

/** Only a yes counts: without a consent service nobody can give one. Asked anew each time, as it can be taken back. */
export const hasAnalyticsConsent = () => cookieGroupAllowed(COOKIE_GROUPS.PERFORMANCE_COOKIES) === true;

export const isAnalyticsConfigured = () => getClientConfig().analytics?.enabled === true;

export const isAnalyticsAllowed = () => isAnalyticsConfigured() && hasAnalyticsConsent();
