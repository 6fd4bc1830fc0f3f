import { getNativePlugin } from '../../platform/nativePlugins.ts';
import { getSupportUrl } from '../../utils/linkConstants.ts';
import { isAnalyticsAllowed } from '../analyticsConsent.ts';
import { withAnalytics } from '../analyticsGateway.ts';
import { pageClients } from '../pageClients.ts';

/** Opens the support chat, and answers whether there is one. */
export function showSupportChat() {
  const nativeChat = getNativePlugin('IntercomPlugin');
  if (nativeChat) {
    void nativeChat.presentChat();
    return true;
  }
  if (!isAnalyticsAllowed() || !pageClients.Intercom) return false;
  withAnalytics(({ chat }) => chat.showMessenger());
  return true;
}

/** The props of a link that opens the support chat where there is one, and else a page that says who can help. */
export const CONTACT_SUPPORT_LINK = {
  get href() {
    return getSupportUrl();
  },
  target: '_blank',
  onClick(event: { preventDefault: () => void }) {
    if (showSupportChat()) event.preventDefault();
  },
};
