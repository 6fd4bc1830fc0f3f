import { createClientConfig } from '#common/config/clientConfig.ts';
import type { Settings } from '#server/settings.ts';

type Place = { origin: string; protocol: string; hostname: string };
type Sources = Pick<Settings, 'url' | 'filesUrl'> & { filesPort: number; text: string };

/**
 * Runs in the page, as source text. Only the browser knows by which name it has come: a proxy need not tell. The page
 * calls just that one, and takes files through the proxy when it came through it. The service itself speaks no HTTPS.
 */
function fillInAddresses({ origin, protocol, hostname }: Place, { url, filesUrl, filesPort, text }: Sources) {
  const isBehindProxy = filesUrl && (protocol === 'https:' || origin === url);
  const filesOrigin = isBehindProxy ? filesUrl : `${protocol}//${hostname}:${filesPort}`;
  return JSON.parse(text.replaceAll('{app}', origin).replaceAll('{files}', filesOrigin));
}

type Facts = { pushKey: string; hasMailServer: boolean; hasOutbox: boolean };

export function writeConfigScript({ pushKey, hasMailServer, hasOutbox, ...sources }: Omit<Sources, 'text'> & Facts) {
  const { url, filesUrl } = sources;
  const config = createClientConfig({
    ...{ appOrigin: '{app}', filesOrigin: '{files}', url, filesUrl },
    ...{ pushKey, hasMailServer, hasOutbox },
  });
  const values = JSON.stringify({ ...sources, text: JSON.stringify(config) }).replaceAll('<', '\\u003c');
  return `window.__clientconf = (${fillInAddresses})(location, ${values});`;
}
