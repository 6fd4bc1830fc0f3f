export const ONE_TRUST_STATUS = {
  UNFETCHED: 'UNFETCHED',
  FETCHING: 'FETCHING',
  INITIALISED: 'INITIALISED',
  ERROR: 'ERROR',
} as const;
export type OneTrustStatus = (typeof ONE_TRUST_STATUS)[keyof typeof ONE_TRUST_STATUS];

export const ONE_TRUST_CONSENT_MODEL = { OPT_IN: 'opt-in', OPT_OUT: 'opt-out' } as const;
export type OneTrustConsentModel = (typeof ONE_TRUST_CONSENT_MODEL)[keyof typeof ONE_TRUST_CONSENT_MODEL];

export const COOKIE_GROUPS = {
  STRICTLY_NECESSARY_COOKIES: 'C0001',
  PERFORMANCE_COOKIES: 'C0002',
  FUNCTIONAL_COOKIES: 'C0003',
  TARGETING_COOKIES: 'C0004',
} as const;
export type CookieGroup = (typeof COOKIE_GROUPS)[keyof typeof COOKIE_GROUPS];

export const ONE_TRUST_SET_STATUS = 'ONE_TRUST_SET_STATUS';
export const ONE_TRUST_SET_CONSENT_MODEL = 'ONE_TRUST_SET_CONSENT_MODEL';
export const ONE_TRUST_SHOW_BANNER = 'ONE_TRUST_SHOW_BANNER';
export const ONE_TRUST_HIDE_BANNER = 'ONE_TRUST_HIDE_BANNER';
