/*
 * Makes one exchange with the network and ends in a response object or an error that tells
 * cancellation, timeout and network failure apart. `sendRequest` fills in the method and the
 * timeout, and `exchange` builds the request, prefers an early answer to a new fetch and reads the
 * body. The status is judged last, outside the `catch` in `exchange`, so a refusal is not mistaken
 * for a network error.
 */
import { isNil } from 'es-toolkit';
import {
  createCancellationError,
  createNetworkError,
  createTimeoutError,
  rejectRefusal,
} from '#common/utils/http/HttpError.ts';
import { HEADERS, METHODS } from '#common/utils/http/httpConstants.ts';
import type { HttpResponse, RequestConfig } from '#common/utils/http/httpTypes.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { takeEarlyAnswer } from './takeEarlyAnswer.ts';

/**
 * Stands in only for an undefined timeout: a timeout of 0 starts no timer, and the request may
 * then wait without limit.
 */
const DEFAULT_TIMEOUT = 21 * SECOND;

export function getAddress({ url, params = {} }: RequestConfig) {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(params)) if (!isNil(value)) query.set(name, String(value));
  // Lists of ids are long enough with plain commas.
  const text = String(query).replaceAll('%2C', ',');
  // With `ids: [1, 2]`, "list" becomes "list?ids=1,2" and "list?a=1" becomes "list?a=1&ids=1,2".
  return text ? `${url}${url.includes('?') ? '&' : '?'}${text}` : url;
}

function getHeadersAndBody({ headers: given = {}, data }: RequestConfig) {
  const headers = new Headers({ [HEADERS.ACCEPT]: 'application/json, text/plain, */*' });
  for (const [name, value] of Object.entries(given)) if (value !== undefined) headers.set(name, value);
  // The browser writes the type of a form itself, with the boundary between its parts.
  if (data === undefined || data instanceof FormData) return { headers, body: data };

  // Text with a declared type goes out as it stands. Without one it is encoded as JSON, quotes
  // included.
  if (headers.has(HEADERS.CONTENT_TYPE) && typeof data === 'string') return { headers, body: data };
  if (!headers.has(HEADERS.CONTENT_TYPE)) headers.set(HEADERS.CONTENT_TYPE, 'application/json');
  return { headers, body: JSON.stringify(data) };
}

/** What is not JSON, such as a proxy's error page, stays text. */
export function parseBody(text: string) {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

async function exchange<Body>({ signal, ...config }: RequestConfig & { method: string }): Promise<HttpResponse<Body>> {
  const request = { method: config.method.toUpperCase(), ...getHeadersAndBody(config) };
  const waiting = new AbortController();
  const timer = config.timeout ? setTimeout(() => waiting.abort(), config.timeout) : undefined;
  const cancel = () => waiting.abort();
  signal?.addEventListener('abort', cancel);
  try {
    // A signal that was aborted earlier fires no further event, so the listener alone would miss
    // it.
    signal?.throwIfAborted();
    const address = getAddress(config);
    const options = { ...request, signal: waiting.signal };
    const early = await takeEarlyAnswer(address, options);
    const response = early?.response ?? (await fetch(address, options));
    const { status, statusText, headers } = response;
    const data = early ? early.data : parseBody(await response.text());
    // Iterating `Headers` gives lower-case names, so readers must look them up in lower case.
    return { data, status, statusText, headers: Object.fromEntries(headers), config };
  } catch {
    // The caller's signal is asked first, because a cancellation aborts `waiting` too and would
    // otherwise pass for a timeout.
    if (signal?.aborted) throw createCancellationError(config);
    throw waiting.signal.aborted ? createTimeoutError(config) : createNetworkError(config);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
}

/** One attempt, without the session token. Rejects with an `HttpError` unless the status tells of success. */
export const sendRequest = async <Body>({ method = METHODS.GET, timeout = DEFAULT_TIMEOUT, ...rest }: RequestConfig) =>
  rejectRefusal(await exchange<Body>({ ...rest, method, timeout }));
