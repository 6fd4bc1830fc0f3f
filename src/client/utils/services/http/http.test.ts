/*
 * Exercises `http` and its repeats against a stubbed `fetch`, so that no request leaves the
 * process. `stubNetwork` plays a list of outcomes and records the attempts, from which the tests
 * read the headers, bodies, number and timing of requests. Tests about waiting run on fake timers.
 * The session token, timers and globals are shared state that is reset after each test, whereas
 * listeners for a refused session have to be removed by the test that adds them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { removeCurrentUserToken, setCurrentUserToken } from '#client/auth/authService.ts';
import { logger } from '#client/logger/logger.ts';
import type { HttpError } from '#common/utils/http/HttpError.ts';
import { http, onSessionRefused } from './http.ts';
import { getServiceTime } from './serviceClock.ts';
import { withRepeats } from './withRepeats.ts';

type Attempt = { time: number; url: string; method: string; headers: Headers; body: unknown };

/** Answers each attempt with the next outcome: a status, 'silence' or 'offline'. The last one repeats. */
function stubNetwork(...outcomes: (number | string)[]) {
  const attempts: Attempt[] = [];
  vi.stubGlobal('fetch', async (url: string, request: Attempt & { signal: AbortSignal }) => {
    // The attempts recorded so far are the index, so this has to come before the push. With
    // `[503]` and three repeats, all four attempts get 503.
    const outcome = outcomes[attempts.length] ?? outcomes.at(-1);
    attempts.push({ ...request, url, time: Date.now() });
    // A string body gets a plain text type by default, so this is not taken for a proxy's HTML
    // page, and comes back as text.
    if (typeof outcome === 'number') return new Response('<p>No JSON</p>', { status: outcome });

    if (outcome === 'silence') await new Promise((resolve) => request.signal.addEventListener('abort', resolve));
    // The same error follows an abort and a lost connection, so `http` itself has to tell a
    // cancellation, a timeout and being offline apart.
    throw new TypeError('Failed to fetch');
  });
  return attempts;
}

afterEach(() => {
  removeCurrentUserToken();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// A stored session token wins over the caller's own `Authorization`, which is sent when there is
// none.
it.each([
  ['stored', 'Bearer stored'],
  [null, 'Bearer own'],
])("with the session token %s sends %s, and keeps the caller's other headers", async (token, authorization) => {
  const attempts = stubNetwork(200);
  if (token) setCurrentUserToken(token);
  await http({ url: 'elements', headers: { Authorization: 'Bearer own', 'Cache-Control': 'private' } });

  expect(attempts[0]?.url).toBe('/api/elements');
  // `Headers` lists its names in lower case, hence the keys expected here.
  expect(Object.fromEntries(attempts[0]?.headers ?? [])).toMatchObject({
    authorization,
    'cache-control': 'private',
    'accept-version': '1.0.0',
  });
});

it.each([200, 401])(
  'takes a page with status %i for one of a proxy, and not for an answer of the service',
  async (status) => {
    // The HTML type is what gives the proxy away, since the statuses are ones that the service
    // could send as well.
    const headers = { 'Content-Type': 'text/html; charset=utf-8' };
    vi.stubGlobal('fetch', async () => new Response('<h1>Welcome to our hotel</h1>', { status, headers }));
    const onRefusal = vi.fn();
    const stopListening = onSessionRefused(onRefusal);
    await expect(http({ url: 'users/me' })).rejects.toThrow('Network Error');
    // Removed before the last assertion, so that its failure would not leave the listener behind
    // for later tests.
    stopListening();
    expect(onRefusal).not.toHaveBeenCalled();
  },
);

it('learns the time of the service from its answers, and does not follow the seconds', async () => {
  const answerAt = (time: number) =>
    vi.stubGlobal('fetch', async () => new Response('{}', { headers: { date: new Date(time).toUTCString() } }));
  // The client's clock runs three days ahead of the service. It also stands still, so a change in
  // the service time can come from an answer alone.
  vi.useFakeTimers({ now: Date.parse('2026-05-04T12:00:00Z') });
  answerAt(Date.parse('2026-05-01T12:00:00Z'));
  await http({ url: 'elements' });
  expect(new Date(getServiceTime()).toISOString()).toBe('2026-05-01T12:00:00.000Z');

  // Two seconds off the time already learned: too little to move it.
  answerAt(Date.parse('2026-05-01T11:59:58Z'));
  await http({ url: 'elements' });
  expect(new Date(getServiceTime()).toISOString()).toBe('2026-05-01T12:00:00.000Z');
});

it('leaves absent values out of the query, and encodes the others', async () => {
  const attempts = stubNetwork(200);
  await http({
    url: 'search?v=1',
    params: { ids: 'a,b', text: 'x&y +', from: 0, all: false, to: undefined, by: null },
  });

  // The query already in the url is continued with `&`. Zero and false are values and stay, commas
  // are left readable, a space becomes `+` and a real plus `%2B`.
  expect(attempts[0]?.url).toBe('/api/search?v=1&ids=a,b&text=x%26y+%2B&from=0&all=false');
});

// Form data must go without a type, because `fetch` adds one itself that names the boundary
// between the parts.
it.each([
  { data: { a: 1 }, type: 'application/json' },
  { data: new FormData(), type: null },
  { data: undefined, type: null },
])('names the type $type for the body $data', async ({ data, type }) => {
  const attempts = stubNetwork(200);
  await http({ url: 'notes', method: 'patch', data });

  // `fetch` does not put `patch` into upper case by itself, as it does with `post`.
  expect(attempts[0]?.method).toBe('PATCH');
  expect(attempts[0]?.headers.get('Content-Type')).toBe(type);
});

it("keeps a caller's own type of body", async () => {
  const attempts = stubNetwork(200);
  await http({ url: 'notes', method: 'post', data: 'a,b', headers: { 'Content-Type': 'text/csv' } });
  expect([attempts[0]?.headers.get('Content-Type'), attempts[0]?.body]).toEqual(['text/csv', 'a,b']);
});

it('ends a request that is cancelled', async () => {
  const attempts = stubNetwork('silence');
  const control = new AbortController();
  const request = http({ url: 'search', retry: 3, signal: control.signal });
  // The abort has to wait until the request is under way, or it would not test ending one in
  // flight.
  await vi.waitFor(() => expect(attempts).toHaveLength(1));
  control.abort();
  await expect(request).rejects.toMatchObject({ code: 'ERR_CANCELED' });
  // A cancellation is final, in spite of the three repeats allowed.
  expect(attempts).toHaveLength(1);
});

// Status 202 stands for the challenge here. It is answered without any `retry`, and a second 202
// ends the request with that code.
it.each([
  { outcomes: [202, 200], tokens: ['token 1', 'token 2'], result: 200 },
  { outcomes: [202], tokens: ['token 1', 'token 2'], result: '202' },
])("answers a firewall's challenge once, with a fresh token: $outcomes", async ({ outcomes, tokens, result }) => {
  let count = 0;
  // The counter shows that the second attempt asks for a new token and does not send the first
  // again.
  vi.stubGlobal('AwsWafIntegration', { getToken: async () => `token ${++count}` });
  const attempts = stubNetwork(...outcomes);
  const outcome = http({ url: 'elements' }).then(
    ({ status }) => status,
    ({ code }: HttpError) => code,
  );
  expect(await outcome).toBe(result);
  expect(attempts.map(({ headers }) => headers.get('x-aws-waf-token'))).toEqual(tokens);
});

// The waits before the repeats are 100, 800 and 2700 ms, which is 100 times the cube of the
// repeat's number, so attempts start at 0, 100, 900 and 3600. After a timeout of 15,000 the next
// attempt starts at 30,000; the wait after that is 800, so the timed-out attempt has used up a
// repeat. A 404, a lost connection and a 202 are not repeated.
it.each([
  { retry: 3, outcomes: [503], times: [0, 100, 900, 3600], result: 'refused 503' },
  { retry: 3, outcomes: ['silence', 500, 200], times: [0, 30_000, 30_800], result: 200 },
  { retry: undefined, outcomes: ['silence'], times: [0], result: 'ECONNABORTED' },
  { retry: undefined, outcomes: [500], times: [0], result: 'refused 500' },
  { retry: 3, outcomes: [404], times: [0], result: 'refused 404' },
  { retry: 3, outcomes: ['offline'], times: [0], result: 'ERR_NETWORK' },
  { retry: 3, outcomes: [202], times: [0], result: 'refused 202' },
])('with $retry repeats and the outcomes $outcomes tries at $times', async ({ retry, outcomes, times, result }) => {
  vi.useFakeTimers({ now: 0 });
  const attempts = stubNetwork(...outcomes);
  // Both handlers are attached before the timers run, so a rejection on the way does not go
  // unhandled.
  const outcome = http({ url: 'cms/templates', retry, timeout: 15_000 }).then(
    ({ status }) => status,
    ({ status, code }: HttpError) => (status ? `refused ${status}` : code),
  );
  // Has to come before the outcome is awaited: on fake timers the waits would otherwise never end.
  await vi.runAllTimersAsync();

  expect(await outcome).toBe(result);
  expect(attempts.map(({ time }) => time)).toEqual(times);
});

// `withRepeats` makes up to three tries and, unlike `retry`, also tries again after a lost
// connection. A timeout or a 404 ends it at once. The 21,000 ms are what applies when the caller
// names no timeout.
it.each([
  { outcomes: [503, 429, 200], tries: 3, result: 200 },
  { outcomes: ['offline', 200], tries: 2, result: 200 },
  { outcomes: ['offline'], tries: 3, result: 'Network Error' },
  { outcomes: ['silence'], tries: 1, result: 'timeout of 21000ms exceeded' },
  { outcomes: [404], tries: 1, result: 'Request failed with status code 404' },
])('reads the indispensable in spite of passing trouble: $outcomes', async ({ outcomes, tries, result }) => {
  vi.useFakeTimers();
  const attempts = stubNetwork(...outcomes);
  const outcome = withRepeats(() => http({ url: 'users/me' })).then(
    ({ status }) => status,
    ({ message }: HttpError) => message,
  );
  await vi.runAllTimersAsync();

  expect(await outcome).toBe(result);
  expect(attempts).toHaveLength(tries);
});

// The session token, the query and the body all contain the word "secret", so one search of the
// logged arguments covers the three.
it('repeats a request with the same body, and logs neither tokens nor text', async () => {
  const warn = vi.spyOn(logger, 'warn');
  const attempts = stubNetwork(500, 200);
  setCurrentUserToken('secret-session');
  await http({
    url: 'notes',
    method: 'post',
    params: { tokens: 'secret-link' },
    data: { text: 'secret' },
    retry: 1,
  });

  expect(attempts[1]).toMatchObject({ url: '/api/notes?tokens=secret-link', body: '{"text":"secret"}' });
  expect(warn.mock.calls[0]?.[0]).toContain('(1 attempts remaining)');
  expect(JSON.stringify(warn.mock.calls)).not.toContain('secret');
});

// The token is switched while the request is in flight. A 401 for the first token says nothing
// about a session that has begun since, and one from the login route is not reported even when the
// token is unchanged.
it.each([
  { url: 'elements', tokenMeanwhile: 'first', reports: 1 },
  { url: 'elements', tokenMeanwhile: 'second', reports: 0 },
  { url: 'auth/login', tokenMeanwhile: 'first', reports: 0 },
])('reports a 401 as the end of the present session only: %j', async ({ url, tokenMeanwhile, reports }) => {
  const listener = vi.fn();
  const stopListening = onSessionRefused(listener);
  stubNetwork(401);

  setCurrentUserToken('first');
  const request = http({ url });
  setCurrentUserToken(tokenMeanwhile);
  await expect(request).rejects.toThrow();
  expect(listener).toHaveBeenCalledTimes(reports);
  stopListening();
});

it.each([
  { case: 'in the same session', token: 'reader', early: 'board', result: 'board', requests: 1 },
  { case: 'of another session', token: 'somebody', early: 'board', result: '<p>No JSON</p>', requests: 2 },
  { case: 'that has failed', token: 'reader', early: undefined, result: '<p>No JSON</p>', requests: 2 },
])("takes an answer to the page's head $case once: $result", async ({ token, early, result, requests }) => {
  const attempts = stubNetwork(200);
  // An early request that failed is represented by a promise of undefined, which must lead to an
  // ordinary request.
  const answer = early ? { response: new Response(), data: early } : undefined;
  // Early answers are filed under the full url with its query, next to the token they were asked
  // with.
  vi.stubGlobal('earlyAnswers', { token: 'reader', answers: { '/api/elements?ids=a': Promise.resolve(answer) } });
  setCurrentUserToken(token);

  const ask = async () => (await http({ url: 'elements', params: { ids: 'a' } })).data;
  // The two calls run one after the other. The second goes to the network in all three cases, so a
  // count of 1 means that the first was served early.
  expect([await ask(), await ask()]).toEqual([result, '<p>No JSON</p>']);
  expect(attempts).toHaveLength(requests);
});
