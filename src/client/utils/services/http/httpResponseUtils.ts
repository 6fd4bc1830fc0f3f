/*
 * Recognises response objects by their shape and reads whole numbers from the service's own
 * headers.
 */
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import type { HttpResponse } from '#common/utils/http/httpTypes.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

const RESPONSE_KEYS = ['data', 'status', 'statusText', 'headers', 'config'];

export const isHttpResponse = (value: unknown): value is HttpResponse =>
  typeof value === 'object' && value !== null && RESPONSE_KEYS.every((key) => key in value);

/** Zero counts as missing. */
function getIntegerHeader(response: HttpResponse, name: string) {
  // A missing header becomes the text "undefined" and parses to NaN, which fails the comparison
  // below just as 0 and -5 do.
  const value = Number.parseInt(String(response.headers[name]), 10);
  return value > 0 ? value : undefined;
}

/**
 * The header holds a span, not a moment, so the result depends on when this is called.
 */
export function getDataExpiryTimestamp(response: HttpResponse) {
  const lifetime = getIntegerHeader(response, CUSTOM_HTTP_HEADERS.DATA_EXPIRY);
  return lifetime && getCurrentTime() + lifetime;
}

export const getDataFetchedTimestamp = (response: HttpResponse) =>
  getIntegerHeader(response, CUSTOM_HTTP_HEADERS.DATA_FETCHED_TIME);
