import { type AxiosAdapter, AxiosError, type InternalAxiosRequestConfig } from 'axios';
import { afterEach, expect, it, vi } from 'vitest';
import { removeCurrentUserToken, setCurrentUserToken } from '../../../auth/authService.ts';
import { logger } from '../../../logger/logger.ts';
import { http, onSessionRefused } from './http.ts';

/** Answers each attempt with the next outcome, a status or an error code; the last one repeats. */
function createNetwork(...outcomes: (number | string)[]) {
  const attempts: { time: number; config: InternalAxiosRequestConfig }[] = [];
  const adapter: AxiosAdapter = async (config) => {
    const outcome = outcomes[attempts.length] ?? outcomes.at(-1) ?? 200;
    attempts.push({ time: Date.now(), config });
    if (typeof outcome === 'string') throw new AxiosError('No answer', outcome, config);

    const response = { status: outcome, statusText: '', data: {}, headers: {}, config, request: {} };
    if (outcome >= 300) throw new AxiosError('Refused', String(outcome), config, {}, response);
    return response;
  };
  return { adapter, attempts };
}

afterEach(() => {
  removeCurrentUserToken();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it.each([
  ['stored', 'Bearer stored'],
  [null, 'Bearer own'],
])("with the session token %s sends %s, and keeps the caller's other headers", async (token, authorization) => {
  const { adapter, attempts } = createNetwork(200);
  if (token) setCurrentUserToken(token);
  await http({ url: 'elements', adapter, headers: { Authorization: 'Bearer own', 'Cache-Control': 'private' } });

  expect(attempts[0]?.config.url).toBe('/api/elements');
  expect(attempts[0]?.config.headers.toJSON()).toMatchObject({
    Authorization: authorization,
    'Cache-Control': 'private',
    'Accept-Version': '1.0.0',
  });
});

it.each([
  { retry: 3, outcomes: [503], times: [0, 100, 900, 3600], result: '503' },
  { retry: 3, outcomes: ['ECONNABORTED', 500, 200], times: [0, 15_000, 15_800], result: 200 },
  { retry: undefined, outcomes: [500], times: [0], result: '500' },
  { retry: 3, outcomes: [404], times: [0], result: '404' },
  { retry: 3, outcomes: ['ERR_NETWORK'], times: [0], result: 'ERR_NETWORK' },
  { retry: 3, outcomes: [202], times: [0], result: '202' },
])('with $retry repeats and the outcomes $outcomes tries at $times', async ({ retry, outcomes, times, result }) => {
  vi.useFakeTimers({ now: 0 });
  const { adapter, attempts } = createNetwork(...outcomes);
  const outcome = http({ url: 'cms/templates', adapter, retry, timeout: 15_000 }).then(
    ({ status }) => status,
    (error: AxiosError) => error.code,
  );
  await vi.runAllTimersAsync();

  expect(await outcome).toBe(result);
  expect(attempts.map(({ time }) => time)).toEqual(times);
});

it('repeats a request with the same body, and logs neither tokens nor text', async () => {
  const warn = vi.spyOn(logger, 'warn');
  const { adapter, attempts } = createNetwork(500, 200);
  setCurrentUserToken('secret-session');
  await http({
    url: 'notes',
    method: 'post',
    params: { tokens: 'secret-link' },
    data: { text: 'secret' },
    adapter,
    retry: 1,
  });

  expect(attempts[1]?.config).toMatchObject({ url: '/api/notes', data: '{"text":"secret"}' });
  expect(warn.mock.calls[0]?.[0]).toContain('(1 attempts remaining)');
  expect(JSON.stringify(warn.mock.calls)).not.toContain('secret');
});

it.each([
  { url: 'elements', tokenMeanwhile: 'first', reports: 1 },
  { url: 'elements', tokenMeanwhile: 'second', reports: 0 },
  { url: 'auth/login', tokenMeanwhile: 'first', reports: 0 },
])('reports a 401 as the end of the present session only: %j', async ({ url, tokenMeanwhile, reports }) => {
  const listener = vi.fn();
  const stopListening = onSessionRefused(listener);
  const adapter: AxiosAdapter = (config) => {
    setCurrentUserToken(tokenMeanwhile);
    return createNetwork(401).adapter(config);
  };

  setCurrentUserToken('first');
  await expect(http({ url, adapter })).rejects.toThrow();
  expect(listener).toHaveBeenCalledTimes(reports);
  stopListening();
});
