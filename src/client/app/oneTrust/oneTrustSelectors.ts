import type { RootState } from '../../store/storeTypes.ts';
import { ONE_TRUST_CONSENT_MODEL, ONE_TRUST_STATUS, type OneTrustStatus } from './oneTrustConstants.ts';

const getOneTrust = (state: RootState) => state.get('oneTrust');

export const getOneTrustStatus = (state: RootState) => getOneTrust(state).get('status');

const isOneTrustStatus = (status: OneTrustStatus) => (state: RootState) => getOneTrustStatus(state) === status;

export const isOneTrustInitialised = isOneTrustStatus(ONE_TRUST_STATUS.INITIALISED);
export const isOneTrustError = isOneTrustStatus(ONE_TRUST_STATUS.ERROR);

export const getShowOneTrustBanner = (state: RootState) => getOneTrust(state).get('showBanner');

export const getShowMandatoryCookieBanner = (state: RootState) =>
  getShowOneTrustBanner(state) && getOneTrust(state).get('consentModel') === ONE_TRUST_CONSENT_MODEL.OPT_IN;

export const getShowOptionalCookieBanner = (state: RootState) =>
  getShowOneTrustBanner(state) && !getShowMandatoryCookieBanner(state);
