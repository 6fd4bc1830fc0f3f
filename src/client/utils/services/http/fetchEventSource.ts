import { delay } from 'es-toolkit';
import { createParser, type EventSourceMessage } from 'eventsource-parser';
import { getCurrentUserToken } from '#client/auth/authService.ts';
import { ERROR_MESSAGES } from '#common/error/errorConstants.ts';
import { HEADERS } from '#common/utils/http/httpConstants.ts';
import { getApiRootUrl } from './http.ts';

export type StreamRequestOptions = {
  /** The route, relative to `apiRoot`. */
  url: string;
  apiRoot?: string;
  method?: string;
  headers?: Record<string, string>;
  /** Wins over `data`, which is sent as JSON. */
  body?: string;
  data?: unknown;
  signal?: AbortSignal;
  /** Sees a refusal too, and may throw an error of its own for it. */
  onopen?: (response: Response) => unknown;
  onmessage?: (event: EventSourceMessage) => void;
  /** Called when the service ends the stream. */
  onclose?: () => void;
  /** Answers the milliseconds after which to ask again, or nothing to give up. */
  onerror?: (error: unknown) => unknown;
};

function open({
  url,
  apiRoot = getApiRootUrl(),
  method = 'POST',
  body,
  data,
  signal,
  ...options
}: StreamRequestOptions) {
  const token = getCurrentUserToken();
  const headers = new Headers({ [HEADERS.CONTENT_TYPE]: 'application/json' });
  if (token) headers.set(HEADERS.AUTHORIZATION, `Bearer ${token}`);
  for (const [name, value] of Object.entries(options.headers ?? {})) headers.set(name, value);

  return fetch(`${apiRoot}/${url}`, { method, headers, body: body ?? JSON.stringify(data), signal }).catch(() => {
    throw new Error(ERROR_MESSAGES.NETWORK_ERROR);
  });
}

async function readStream(options: StreamRequestOptions) {
  const response = await open(options);
  await options.onopen?.(response);
  if (!response.ok || !response.body) throw new Error(`The stream was refused with status ${response.status}`);

  const parser = createParser({ onEvent: options.onmessage });
  const reader = response.body.pipeThrough(new TextDecoderStream()).getReader();
  try {
    for (let part = await reader.read(); !part.done; part = await reader.read()) parser.feed(part.value);
  } finally {
    // A handler that throws must not leave the connection open.
    await reader.cancel();
  }
  options.onclose?.();
}

/** Asks for an answer that arrives as server-sent events. Resolves when the stream ends or is cancelled. */
export async function fetchEventSource(options: StreamRequestOptions): Promise<void> {
  const { signal, onerror } = options;
  while (!signal?.aborted) {
    try {
      return await readStream(options);
    } catch (error) {
      if (signal?.aborted) return;
      const wait = onerror?.(error);
      if (typeof wait !== 'number') throw error;
      // The wait fails only by being cancelled, which ends the loop.
      await delay(wait, { signal }).catch(() => {});
    }
  }
}
