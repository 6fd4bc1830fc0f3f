export const ONE_TRUST_STATUS = {
  UNFETCHED: 'UNFETCHED',
  FETCHING: 'FETCHING',
  INITIALISED: 'INITIALISED',
  ERROR: 'ERROR',
} as const;
export type OneTrustStatus = (typeof ONE_TRUST_STATUS)[keyof typeof ONE_TRUST_STATUS];

export const ONE_TRUST_CONSENT_MODEL = { OPT_IN: 'opt-in', OPT_OUT: 'opt-out' } as const;
export type OneTrustConsentModel = (typeof ONE_TRUST_CONSENT_MODEL)[keyof typeof ONE_TRUST_CONSENT_MODEL];
