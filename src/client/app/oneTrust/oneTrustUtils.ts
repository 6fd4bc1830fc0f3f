import type { CookieGroup } from './oneTrustConstants.ts';

type OneTrustKit = {
  ToggleInfoDisplay?: () => void;
  dataSubjectParams?: object;
  Init?: unknown;
  GetDomainData?: unknown;
  syncConsentProfile?: (userId: string | undefined, token: string | undefined, flag: false) => void;
};

/** What the consent service's script reads from the page and puts on it. */
export const kitGlobals = globalThis as { OneTrust?: OneTrustKit; OnetrustActiveGroups?: string | string[] };

export const oneTrustLoaded = () => Boolean(kitGlobals.OneTrust?.Init && kitGlobals.OneTrust.GetDomainData);

/** Null until the consent service has said which groups are allowed. */
export const cookieGroupAllowed = (group: CookieGroup) => kitGlobals.OnetrustActiveGroups?.includes(group) ?? null;
