import { FILTER_IDS_QUERY_KEY } from '#common/boards/boardConstants.ts';
import { PERMISSION_QUERY_KEY } from '#common/permissions/permissionConstants.ts';
import { INITIAL_ONBOARDING_QUERY_KEY } from '#common/users/userEducationConstants.ts';

export const LOCATION_CHANGE = '@@router/LOCATION_CHANGE';
export const CALL_HISTORY_METHOD = '@@router/CALL_HISTORY_METHOD';

export const ROUTE_QUERY_KEYS = {
  PERMISSION: PERMISSION_QUERY_KEY,
  PERMISSION_TOKENS: 'tokens',
  FROM: 'from',
  SIGN_UP_PROVIDER: 'with',
  INVITE_CODE: 'inviteCode',
  REFERRER_CODE: 'referrerCode',
  MARKETING_REFERRAL_CODE: 'marketingReferralCode',
  FEATURE_FLAGS: 'featureFlags',
  GUEST_AB_GROUP: 'guest_group',
  REGISTRATION_AVENUE: 'avenue',
  REGISTRATION_ENTRY_POINT: 'entry_point',
  PUBLIC_BOARD_ID: 'public_board',
  INITIAL_EDUCATION: 'initial_education',
  INITIAL_ONBOARDING: INITIAL_ONBOARDING_QUERY_KEY,
  ONBOARDING_FLOW: 'onboarding',
  FILTER_IDS: FILTER_IDS_QUERY_KEY,
  FILTER_QUERY: 'filter_query',
  FILTER_CONTEXT: 'filter_context',
  WORKSPACE_CLASS: 'workspace_class',
  HIDE_BACKGROUND: 'hide_background',
  HIDE_INBOX: 'hide_inbox',
  CENTER_CANVAS: 'center_canvas',
  IMAGE_QUALITY: 'image_quality',
} as const;

export const ELEMENT_QUERY_PARAMS_ARRAY: readonly string[] = [
  ROUTE_QUERY_KEYS.FILTER_IDS,
  ROUTE_QUERY_KEYS.FILTER_QUERY,
  ROUTE_QUERY_KEYS.FILTER_CONTEXT,
];
