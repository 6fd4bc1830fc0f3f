import { getClientConfig } from '#client/utils/getClientConfig.ts';
import type { Host } from './host/hostTypes.ts';

type Options = { host: Pick<Host, 'proxyService'>; getQvToken(): string | null };

/**
 * The page sends its token itself wherever it can. A picture or a video cannot carry a header: it goes by the path
 * answered here, which only the window's own page knows and may use.
 */
export const configureRequestHeaders = ({ host, getQvToken }: Options) =>
  host.proxyService({
    origin: new URL(getClientConfig().apiRoot ?? '').origin,
    rewriteHeaders(headers) {
      const token = getQvToken();
      return token ? { authorization: `Bearer ${token}`, ...headers } : headers;
    },
  });
