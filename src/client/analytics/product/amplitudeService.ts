import { getNativePlugin } from '../../platform/nativePlugins.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import type {
  AnalyticsEventRequest,
  AnalyticsEventType,
  AnalyticsFeature,
  UserProperties,
} from '../analyticsEventTypes.ts';
import { getWebViewPoster, runIfAvailable } from '../analyticsInvocationUtils.ts';
import { type Attributes, pageClients } from '../pageClients.ts';

type ProductClient = Omit<NonNullable<typeof pageClients.amplitude>, 'getDeviceId'>;

function getWebViewClient(): ProductClient | undefined {
  const post = getWebViewPoster('quorvineAmplitudeAnalytics');
  return (
    post && {
      init: () => post({ messageType: 'INITIALISE_AMPLITUDE', config: getClientConfig() }),
      setUserId: (userId) => post({ messageType: 'SET_AMPLITUDE_USER', userId }),
      setUserProperties: (userProperties) => post({ messageType: 'SET_AMPLITUDE_USER_PROPERTIES', userProperties }),
      logEvent: (eventType, eventProperties) =>
        post({ messageType: 'SEND_AMPLITUDE_EVENT', eventType, eventProperties }),
    }
  );
}

function getNativeClient(): ProductClient | undefined {
  const plugin = getNativePlugin('AmplitudeNativePlugin');
  if (!plugin) return undefined;

  const setUserProperties = (properties?: Attributes) => {
    const userProperties = { ...properties, APPLICATION_PLATFORM: platformSingleton.applicationPlatform };
    void plugin.setUserProperties({ properties: JSON.stringify({ userProperties }) });
  };
  return {
    init: (apiKey) => pageClients.amplitude?.init(apiKey),
    setUserId: (userId) => plugin.setUserId({ userId }),
    setUserProperties,
    logEvent(eventType, eventProperties) {
      // The native side expects the platform before every event.
      setUserProperties();
      void plugin.sendEvent({ eventType, eventProperties });
    },
  };
}

const call = runIfAvailable<ProductClient>(
  'Amplitude',
  () => getWebViewClient() ?? getNativeClient() ?? pageClients.amplitude,
);

const sendEvent = call('sendEvent', (client, { eventType, eventProperties, userProperties }: AnalyticsEventRequest) => {
  if (userProperties) client.setUserProperties(userProperties);
  client.logEvent(eventType, eventProperties);
});

export const amplitudeService = {
  initialise: call('initialise', (client) => {
    client.init(getClientConfig().analytics?.amplitudeApiKey);
    client.setUserProperties({ APPLICATION_PLATFORM: platformSingleton.applicationPlatform });
  }),
  setUser: call('setUser', (client, userId: string | null) => client.setUserId(userId)),
  setUserProperties: call('setUserProperties', (client, properties: UserProperties) =>
    client.setUserProperties(properties),
  ),
  sendEvent,
  sendFeatureEvent: (eventType: AnalyticsEventType, feature: AnalyticsFeature, eventProperties?: Attributes) =>
    sendEvent({ eventType, eventProperties, userProperties: { FEATURE: { [feature]: true } } }),
};
