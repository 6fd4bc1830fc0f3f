import type { ClientConfig } from '#common/config/clientConfig.ts';
import { hostGlobals } from '../platform/environment.ts';

let clientConfig: Partial<ClientConfig> | undefined;

/** The first configuration found holds for the life of the process; until there is one, the record is empty. */
export function getClientConfig(): Partial<ClientConfig> {
  clientConfig ??= hostGlobals.__clientconf;
  return clientConfig ?? {};
}
