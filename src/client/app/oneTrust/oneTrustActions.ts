import {
  ONE_TRUST_HIDE_BANNER,
  ONE_TRUST_SET_CONSENT_MODEL,
  ONE_TRUST_SET_STATUS,
  ONE_TRUST_SHOW_BANNER,
  type OneTrustConsentModel,
  type OneTrustStatus,
} from './oneTrustConstants.ts';

export const setOneTrustStatus = (status: OneTrustStatus) => ({ type: ONE_TRUST_SET_STATUS, status }) as const;
export const setOneTrustConsentModel = (consentModel: OneTrustConsentModel) =>
  ({ type: ONE_TRUST_SET_CONSENT_MODEL, consentModel }) as const;
export const showOneTrustBanner = () => ({ type: ONE_TRUST_SHOW_BANNER }) as const;
export const hideOneTrustBanner = () => ({ type: ONE_TRUST_HIDE_BANNER }) as const;

export type OneTrustAction = ReturnType<
  typeof setOneTrustStatus | typeof setOneTrustConsentModel | typeof showOneTrustBanner | typeof hideOneTrustBanner
>;
