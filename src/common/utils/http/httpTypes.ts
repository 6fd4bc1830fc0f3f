export type RequestConfig = {
  url: string;
  method?: string;
  /** The query. Absent values are left out. */
  params?: Record<string, string | number | boolean | null | undefined>;
  /** The body. It is sent as JSON, unless it is a form. */
  data?: unknown;
  headers?: Record<string, string | undefined>;
  /** How long, in milliseconds, the whole answer may take to arrive. */
  timeout?: number;
  /** How often the request may be repeated after a time-out or a server error. */
  retry?: number;
  /** The signal that ends the request, which then rejects. */
  signal?: AbortSignal;
};

/** The `url` is the route, relative to the prefix. */
export type HttpRequestOptions = RequestConfig & {
  /** The address that takes the place of the service's API root. */
  prefix?: string;
};

export type HttpResponse<Body = unknown> = {
  data: Body;
  status: number;
  statusText: string;
  /** The headers by their names in lower case. */
  headers: Record<string, string | undefined>;
  config: RequestConfig;
};
