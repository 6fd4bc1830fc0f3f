/*
 * Checks what an action may carry of a failed request, and which failures count as a lost
 * connection. The cases mix plain objects, Error instances and Immutable maps, because the helpers
 * have to read fields from each of them.
 */
import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import { extractErrorDetailsForAction, isNetworkError } from './errorUtil.ts';

it('keeps the request and its secrets out of an action', () => {
  const answer = { status: 401, statusText: 'Unauthorized', data: { error: { code: 'LOCKED' } } };
  const response = { ...answer, config: { headers: { Authorization: 'Bearer secret' } }, request: {} };
  // toEqual passes over undefined fields, such as the missing id, but fails if config or request
  // slips through.
  expect(extractErrorDetailsForAction({ url: 'users/me', response })).toEqual({ url: 'users/me', ...answer });
});

it('describes a request without an answer by its message and code', () => {
  const error = Object.assign(new Error('timeout'), { code: 'ECONNABORTED', config: {} });
  expect(extractErrorDetailsForAction(error)).toEqual({ message: 'timeout', code: 'ECONNABORTED' });
});

// The same status can fall on either side: a 404 with a page of text is a network error, a 404
// with an error object is the service's own answer.
it.each([
  [{ code: 'ECONNABORTED' }, true],
  [ImMap({ code: 'ECONNRESET' }), true],
  [new Error('Network Error'), true],
  [{ status: 502, data: '<h1>Bad Gateway</h1>' }, true],
  [{ status: 404, data: '<h1>Not Found</h1>' }, true],
  [{ status: 404, data: { error: { code: 'BOARD_NOT_FOUND' } } }, false],
  [{ status: 503, data: { error: { message: 'That element has not been saved yet.' } } }, false],
  [{ code: 'FORBIDDEN' }, false],
  [undefined, false],
])('takes %o for a network error: %s', (error, expected) => {
  expect(isNetworkError(error)).toBe(expected);
});
