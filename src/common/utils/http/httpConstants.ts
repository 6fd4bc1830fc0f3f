export const HEADERS = {
  ACCEPT: 'Accept',
  ACCEPT_VERSION: 'Accept-Version',
  AUTHORIZATION: 'Authorization',
  CACHE_CONTROL: 'Cache-Control',
  CONTENT_TYPE: 'Content-Type',
} as const;

export const CUSTOM_HTTP_HEADERS = {
  /** The tokens, comma-joined. */
  PERMISSION_TOKENS: 'quorvine-com-permission-tokens',
  /** How long the answer stays fresh, in milliseconds. */
  DATA_EXPIRY: 'quorvine-com-data-expiry',
  /** When the service read the data, in milliseconds since 1970. */
  DATA_FETCHED_TIME: 'quorvine-com-data-fetched-time',
} as const;

export const WAF_TOKEN_HEADER = 'x-aws-waf-token';

export const ERROR_CODES = {
  /** This is also the code of a time-out. */
  CONNECTION_ABORTED: 'ECONNABORTED',
  NETWORK: 'ERR_NETWORK',
  CANCELLED: 'ERR_CANCELED',
  BAD_REQUEST: 'ERR_BAD_REQUEST',
  BAD_RESPONSE: 'ERR_BAD_RESPONSE',
} as const;

export const METHODS = { GET: 'get', POST: 'post', PUT: 'put', DELETE: 'delete', OPTIONS: 'options' } as const;
