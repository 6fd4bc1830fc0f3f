import { UPDATE_PATH } from '../api/updateApi.ts';
import { COLLABORATION_NAMESPACE } from '../utils/socket/socketConstants.ts';
import { DEBUG_LEVEL, SERVER_TYPE, type ServerType } from './configConstants.ts';

export const APP_NAME = 'Quorvine';
export const APP_VERSION = '3.18.7';

/** The configuration reaches the page as JSON text that anybody can read, so it holds plain data and no secrets. */
export type ClientConfig = {
  faviconUrl: string;
  /** The address under which others open the web application, for links that people pass on. */
  urlBase: string;
  /** The same for stored files, where it is not that from which this window takes them. */
  filesUrlBase?: string;
  /** The service's root, without "/api". When empty, the page's own origin stands in. */
  apiRoot: string;
  /** Stands in for `apiRoot` in the desktop window where the token cannot go into a header, as with a picture. */
  serviceProxyRoot?: string;
  marketingUrl: string;
  serverType: ServerType;
  appVersion: string;
  disableThirdPartyResources: boolean;
  web: { alternateHosts: string[] | null };
  mediaServer: { apiUrl: string };
  collaboration: { url: string };
  analytics: {
    appId: string;
    enabled: boolean;
    debounceTimeSeconds: number;
    debounceMaxWaitSeconds: number;
    amplitudeApiKey: string;
    /** Whether calls go to the native side of the iOS app. */
    passToSwift?: boolean;
  };
  rollbar: { enabled: boolean; clientKey: string };
  debugLevel: number;
  aws: { s3Folder: string; s3MediaStorageUrl: string };
  chromeExtension: { chromeExtensionId: string };
  push: { publicKey: string };
  /** Whether mails are sent. */
  hasMailServer: boolean;
  /** Whether mails can be read in the service's outbox. */
  hasOutbox: boolean;
  recaptcha: { siteKey: string };
  appStore: { iOSAppId: number };
  oneTrust: { domainScript: string; scriptUrl?: string };
  appName: string;
  appIconPath: string;
  awsAtp: { enabled: boolean; aclIntegrationUrl: string };
  autoUpdateConfig?: { provider: 'generic'; url: string; channel: 'latest'; publicKey?: string };
};

type ConfigSources = {
  /** Where this client reaches the service, and its files. */
  appOrigin: string;
  filesOrigin: string;
  /** Where others do, when the service stands behind a proxy. */
  url?: string;
  filesUrl?: string;
  hasMailServer?: boolean;
  hasOutbox?: boolean;
  pushKey?: string;
  updateKey?: string;
};

/** The configuration for a client of the local service: every outside service is switched off. */
export const createClientConfig = ({
  appOrigin,
  filesOrigin,
  hasMailServer = false,
  hasOutbox = true,
  url = appOrigin,
  filesUrl,
  pushKey = '',
  updateKey,
}: ConfigSources): ClientConfig => ({
  faviconUrl: '/img/quorvine-logo.ico',
  urlBase: url,
  filesUrlBase: filesUrl,
  apiRoot: appOrigin,
  marketingUrl: `${appOrigin}/site`,
  serverType: SERVER_TYPE.production,
  appVersion: APP_VERSION,
  disableThirdPartyResources: true,
  web: { alternateHosts: null },
  mediaServer: { apiUrl: `${appOrigin}/media` },
  collaboration: { url: appOrigin + COLLABORATION_NAMESPACE },
  analytics: { appId: '', enabled: false, debounceTimeSeconds: 2, debounceMaxWaitSeconds: 6, amplitudeApiKey: '' },
  rollbar: { enabled: false, clientKey: '' },
  debugLevel: DEBUG_LEVEL.OFF,
  aws: { s3Folder: 'p', s3MediaStorageUrl: filesOrigin },
  chromeExtension: { chromeExtensionId: '' },
  push: { publicKey: pushKey },
  hasMailServer,
  hasOutbox,
  recaptcha: { siteKey: '' },
  appStore: { iOSAppId: 0 },
  oneTrust: { domainScript: '' },
  appName: APP_NAME,
  appIconPath: 'assets/quorvine.icns',
  awsAtp: { enabled: false, aclIntegrationUrl: '' },
  autoUpdateConfig: { provider: 'generic', url: `${appOrigin}${UPDATE_PATH}`, channel: 'latest', publicKey: updateKey },
});
