import { fromJS } from 'immutable';
import { afterEach, expect, it, vi } from 'vitest';
import { type ErrorReportRequest, manuallyReportError } from './errorReporting.ts';

function logged(request: ErrorReportRequest) {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  manuallyReportError(request);
  return JSON.stringify(log.mock.lastCall);
}

const refusedRequest = (details: unknown) =>
  Object.assign(new Error('Request failed'), {
    config: { url: 'auth/login?token=SECRET', method: 'post', data: 'SECRET', headers: { Authorization: 'SECRET' } },
    response: { status: 400, data: { error: { code: 'INVALID', details } } },
  });

afterEach(() => vi.restoreAllMocks());

it('logs what failed and for whom, without the headers, query or body of the request', () => {
  const getState = () => fromJS({ app: { currentUser: { _id: 'user-1' } } });
  const text = logged({ errorMessage: 'Unable to sign in', error: refusedRequest('too short'), getState });

  for (const fact of ['Unable to sign in', 'auth/login', 'INVALID', 'too short', 'user-1'])
    expect(text).toContain(fact);
  expect(text).not.toContain('SECRET');
});

it('keeps the secret of a link out of a report', () => {
  const error = { config: { url: '/api/permissions/token/SECRET', method: 'get' } };
  expect(logged({ error })).not.toContain('SECRET');
});

it.each([refusedRequest({ password: { value: 'SECRET' } }), { password: 'SECRET' }, null])(
  'leaves the details out of a sensitive report (%#)',
  (error) => expect(logged({ error, sensitive: true })).not.toContain('SECRET'),
);
