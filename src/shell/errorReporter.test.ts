/*
 * Puts a mock client on the global object and checks which settings, person and log entries reach
 * it.
 */
import { expect, it, vi } from 'vitest';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { electronAnalyticsMiddleware, reportLogEntry, startErrorReporter } from './errorReporter.ts';

vi.mock('#client/utils/getClientConfig.ts', () => ({
  getClientConfig: () => ({ rollbar: { enabled: true, clientKey: 'key' }, serverType: 'test' }),
}));

it('reports failures of the shell with their person, but none of the network', () => {
  const client = { configure: vi.fn(), error: vi.fn() };
  // Has to precede startErrorReporter, which looks the client up on the global object.
  vi.stubGlobal('Rollbar', client);

  startErrorReporter();
  electronAnalyticsMiddleware({} as never)((action) => action as never)(
    setCurrentUser({ _id: 'ann', email: 'ann@example.com' }) as never,
  );
  // Contains "Error: net::", so it is held back and only "Broken" arrives.
  reportLogEntry('error', 'An uncaught exception occurred: Error: net::ERR_NETWORK_CHANGED');
  reportLogEntry('error', 'Broken');

  expect(client.configure.mock.calls[0]?.[0]).toMatchObject({ accessToken: 'key', captureEmail: false });
  // The whole argument is compared, so this also shows that the mail address is left out.
  expect(client.configure).toHaveBeenLastCalledWith({ payload: { person: { id: 'ann' } } });
  expect(client.error.mock.calls).toEqual([['Broken']]);
});
