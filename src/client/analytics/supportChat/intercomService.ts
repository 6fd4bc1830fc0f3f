import { debounce } from 'es-toolkit/compat';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { isAnalyticsAllowed } from '../analyticsConsent.ts';
import { getWebViewPoster, runIfAvailable } from '../analyticsInvocationUtils.ts';
import { type Attributes, pageClients } from '../pageClients.ts';

function getChatClient(): typeof pageClients.Intercom {
  const post = getWebViewPoster('quorvineIntercomAnalytics');
  return post ? (action, data, metadata) => post({ action, data, metadata }) : pageClients.Intercom;
}

const intercomAPI = (operation: string) =>
  runIfAvailable('Intercom', getChatClient)(operation, (client, data?: unknown, metadata?: Attributes) =>
    client(operation, data, metadata),
  );

const { appId, debounceTimeSeconds = 0, debounceMaxWaitSeconds = 0 } = getClientConfig().analytics ?? {};

const update = debounce(
  (attributes?: Attributes) => isAnalyticsAllowed() && intercomAPI('update')(attributes ?? {}),
  debounceTimeSeconds * SECOND,
  { maxWait: debounceMaxWaitSeconds * SECOND },
);

export const intercomService = {
  /** A guest has no attributes. Booting again adds to what is known of the user. */
  boot: (attributes?: Attributes) => intercomAPI('boot')({ app_id: appId, hide_default_launcher: true, ...attributes }),
  trackEvent: intercomAPI('trackEvent'),
  showMessenger: intercomAPI('show'),
  update,
  shutdown() {
    // An update that is still waiting would be put down to whoever comes next.
    update.cancel();
    intercomAPI('shutdown')();
  },
};
