import { getClientConfig } from '../utils/getClientConfig.ts';

const VERIFY_ADDRESS = /https:\/\/[^\s/]*\bawswaf\b[^\s]*\/verify/;

/** The firewall knows the service by its web domain, even in a window that has another address. */
function withServiceDomain(resource: RequestInfo | URL, options?: RequestInit): RequestInit | undefined {
  const address = resource instanceof Request ? resource.url : String(resource);
  if (options?.method !== 'POST' || !options.body || !VERIFY_ADDRESS.test(address)) return options;
  const domain = new URL(getClientConfig().urlBase ?? location.origin).hostname;
  return { ...options, body: JSON.stringify({ ...JSON.parse(String(options.body)), domain }) };
}

/** Loads the script that answers the challenges of a web firewall, where one protects the accounts. */
export function startFirewallProtection() {
  const { awsAtp } = getClientConfig();
  if (!awsAtp?.enabled) return;

  const send = window.fetch;
  window.fetch = (resource, options) => send(resource, withServiceDomain(resource, options));
  const script = Object.assign(document.createElement('script'), {
    src: `${awsAtp.aclIntegrationUrl}/challenge.compact.js`,
    defer: true,
  });
  document.head.append(script);
}
