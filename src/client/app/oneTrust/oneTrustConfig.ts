import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';

/** Null unless the configuration switches the consent service on. In a frame, asking is up to the page around it. */
export function getOneTrustSettings() {
  const { oneTrust, disableThirdPartyResources } = getClientConfig();
  if (disableThirdPartyResources || isPlatformIframe(platformSingleton)) return null;
  return oneTrust?.domainScript && oneTrust.scriptUrl ? { id: oneTrust.domainScript, url: oneTrust.scriptUrl } : null;
}
