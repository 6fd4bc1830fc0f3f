import { Map as ImMap, type MapOf } from 'immutable';
import type { OneTrustAction } from './oneTrustActions.ts';
import { getOneTrustSettings } from './oneTrustConfig.ts';
import {
  ONE_TRUST_HIDE_BANNER,
  ONE_TRUST_SET_CONSENT_MODEL,
  ONE_TRUST_SET_STATUS,
  ONE_TRUST_SHOW_BANNER,
  ONE_TRUST_STATUS,
  type OneTrustConsentModel,
  type OneTrustStatus,
} from './oneTrustConstants.ts';

type Consent = { status: OneTrustStatus; consentModel: OneTrustConsentModel | null; showBanner: boolean };

type OneTrustState = MapOf<Consent>;

/** Without a consent service there is nothing to ask, and nothing has to wait for an answer. */
const getInitialState = () =>
  ImMap<Consent>({
    status: getOneTrustSettings() ? ONE_TRUST_STATUS.UNFETCHED : ONE_TRUST_STATUS.INITIALISED,
    consentModel: null,
    showBanner: false,
  });

export function oneTrustReducer(state: OneTrustState = getInitialState(), action: OneTrustAction): OneTrustState {
  switch (action.type) {
    case ONE_TRUST_SET_STATUS:
      return state.set('status', action.status);
    case ONE_TRUST_SET_CONSENT_MODEL:
      return state.set('consentModel', action.consentModel);
    case ONE_TRUST_SHOW_BANNER:
      return state.set('showBanner', true);
    case ONE_TRUST_HIDE_BANNER:
      return state.set('showBanner', false);
    default:
      return state;
  }
}
