export type RequestConfig = {
  url: string;
  method?: string;
  /** The query. Absent values are left out. */
  params?: Record<string, string | number | boolean | null | undefined>;
  /** Sent as JSON, unless it is a form. */
  data?: unknown;
  headers?: Record<string, string | undefined>;
  /** In milliseconds, until the whole answer has arrived. */
  timeout?: number;
  /** How often the request may be repeated after a time-out or a server error. */
  retry?: number;
  /** Ends the request, which then rejects. */
  signal?: AbortSignal;
};

/** Its `url` is the route, relative to the prefix. */
export type HttpRequestOptions = RequestConfig & {
  /** Takes the place of the service's API root. */
  prefix?: string;
};

export type HttpResponse<Body = unknown> = {
  data: Body;
  status: number;
  statusText: string;
  /** By their names in lower case. */
  headers: Record<string, string | undefined>;
  config: RequestConfig;
};
