import { getClientConfig } from '../utils/getClientConfig.ts';
import { pageClients } from './pageClients.ts';

/** The bot check's token for that action, or nothing where no bot check is set up. */
export async function recaptchaVerify(action: string): Promise<string | undefined> {
  const client = pageClients.grecaptcha;
  const siteKey = getClientConfig().recaptcha?.siteKey;
  if (!client || !siteKey) return undefined;

  await new Promise<void>((resolve) => client.ready(resolve));
  return client.execute(siteKey, { action });
}
