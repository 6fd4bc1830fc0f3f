import type { LocationQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import type { RegisterRequest } from '#common/api/authApi.ts';
import { getUtmDataFromObject } from '#common/utils/utmUtils.ts';

/** What the address says of the way by which the visitor came. It is sent with the form. */
export const getRegistrationOrigin = (query: LocationQuery): Partial<RegisterRequest> => ({
  inviteCode: query[ROUTE_QUERY_KEYS.INVITE_CODE],
  referrerCode: query[ROUTE_QUERY_KEYS.REFERRER_CODE],
  marketingReferralCode: query[ROUTE_QUERY_KEYS.MARKETING_REFERRAL_CODE],
  initialEducation: Number(query[ROUTE_QUERY_KEYS.INITIAL_EDUCATION]) || undefined,
  onboarding: query[ROUTE_QUERY_KEYS.INITIAL_ONBOARDING],
  registrationAvenue: query[ROUTE_QUERY_KEYS.REGISTRATION_AVENUE],
  registrationEntryPoint: query[ROUTE_QUERY_KEYS.REGISTRATION_ENTRY_POINT],
  publicBoardId: query[ROUTE_QUERY_KEYS.PUBLIC_BOARD_ID],
  permissionId: query[ROUTE_QUERY_KEYS.PERMISSION],
  featureFlags: query[ROUTE_QUERY_KEYS.FEATURE_FLAGS],
  guestAbGroup: query[ROUTE_QUERY_KEYS.GUEST_AB_GROUP],
  utm: getUtmDataFromObject(query),
});
