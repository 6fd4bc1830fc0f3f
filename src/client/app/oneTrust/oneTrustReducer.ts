import { Map as ImMap, type MapOf } from 'immutable';
import { ONE_TRUST_STATUS, type OneTrustConsentModel, type OneTrustStatus } from './oneTrustConstants.ts';

type Consent = { status: OneTrustStatus; consentModel: OneTrustConsentModel | null; showBanner: boolean };

export type OneTrustState = MapOf<Consent>;

const SETTLED = ImMap<Consent>({ status: ONE_TRUST_STATUS.INITIALISED, consentModel: null, showBanner: false });

/** The page loads no outside service, so there is no consent to ask for, and nothing has to wait for an answer. */
export const oneTrustReducer = (state: OneTrustState = SETTLED): OneTrustState => state;
