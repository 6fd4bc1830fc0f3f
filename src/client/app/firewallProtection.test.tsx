import { afterEach, expect, it, vi } from 'vitest';
import { startFirewallProtection } from './firewallProtection.ts';

const config = vi.hoisted(() => ({
  urlBase: 'https://quorvine.test',
  awsAtp: { enabled: true, aclIntegrationUrl: 'https://edge.awswaf.test/acl' },
}));
vi.mock('../utils/getClientConfig.ts', () => ({ getClientConfig: () => config }));

afterEach(() => vi.unstubAllGlobals());

it('loads the script for challenges, and names the service in their answers alone', async () => {
  const send = vi.fn();
  vi.stubGlobal('fetch', send);
  startFirewallProtection();
  const post = { method: 'POST', body: '{"a":1}' };
  await window.fetch('https://edge.awswaf.test/acl/verify', post);
  await window.fetch('/api/notes/verify', post);

  expect(document.head.querySelector('script')?.src).toBe('https://edge.awswaf.test/acl/challenge.compact.js');
  expect(send.mock.calls.map(([, { body }]) => body)).toEqual(['{"a":1,"domain":"quorvine.test"}', '{"a":1}']);
});
