import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import type { AnalyticsEventRequest, UserProperties } from '../analyticsEventTypes.ts';
import { getWebViewPoster, runIfAvailable } from '../analyticsInvocationUtils.ts';
import { pageClients } from '../pageClients.ts';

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

const call = runIfAvailable<ProductClient>('Amplitude', () => getWebViewClient() ?? pageClients.amplitude);

export const amplitudeService = {
  initialise: call('initialise', (client) => {
    client.init(getClientConfig().analytics?.amplitudeApiKey);
    client.setUserProperties({ APPLICATION_PLATFORM: platformSingleton.applicationPlatform });
  }),
  setUser: call('setUser', (client, userId: string | null) => client.setUserId(userId)),
  setUserProperties: call('setUserProperties', (client, properties: UserProperties) =>
    client.setUserProperties(properties),
  ),
  sendEvent: call('sendEvent', (client, { eventType, eventProperties, userProperties }: AnalyticsEventRequest) => {
    if (userProperties) client.setUserProperties(userProperties);
    client.logEvent(eventType, eventProperties);
  }),
};
