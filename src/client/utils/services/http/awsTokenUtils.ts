import { logger } from '#client/logger/logger.ts';
import { hostGlobals } from '#client/platform/environment.ts';

export const awsWafIntegrationAvailable = () => hostGlobals.AwsWafIntegration !== undefined;

/** A fresh token for the next attempt. Without one the request goes out all the same. */
export async function getWafToken() {
  try {
    return await hostGlobals.AwsWafIntegration?.getToken();
  } catch (error) {
    logger.warn('Failed to generate a firewall token', error);
    return undefined;
  }
}
