import { type CookieGroup, ONE_TRUST_CONSENT_MODEL } from './oneTrustConstants.ts';

type OneTrustKit = {
  ToggleInfoDisplay?: () => void;
  dataSubjectParams?: object;
  Init?: unknown;
  GetDomainData?: () => { ConsentModel?: { Name?: string } } | undefined;
  /** False as long as the banner waits for an answer. */
  IsAlertBoxClosed?: () => boolean;
  syncConsentProfile?: (userId: string | undefined, token: string | undefined, flag: false) => void;
};

/** What the consent service's script reads from the page and puts on it. */
export const kitGlobals = globalThis as { OneTrust?: OneTrustKit; OnetrustActiveGroups?: string | string[] };

export const oneTrustLoaded = () => Boolean(kitGlobals.OneTrust?.Init && kitGlobals.OneTrust.GetDomainData);

/** Null until the consent service has said which groups are allowed. */
export const cookieGroupAllowed = (group: CookieGroup) => kitGlobals.OnetrustActiveGroups?.includes(group) ?? null;

export const isCookieBannerOpen = () => kitGlobals.OneTrust?.IsAlertBoxClosed?.() === false;

/** The model that holds where the visitor is, if it is one that the program knows. */
export function getKitConsentModel() {
  const name = kitGlobals.OneTrust?.GetDomainData?.()?.ConsentModel?.Name;
  return Object.values(ONE_TRUST_CONSENT_MODEL).find((model) => model === name);
}

const DARK_FILTER_CLASS_NAME = 'onetrust-banner-dark-filter';

export function addCookieBannerPageOverlay() {
  const overlay = document.createElement('div');
  overlay.className = DARK_FILTER_CLASS_NAME;
  document.body.append(overlay);
}

export function removeCookieBannerPageOverlay() {
  for (const overlay of document.querySelectorAll(`.${DARK_FILTER_CLASS_NAME}`)) overlay.remove();
}
