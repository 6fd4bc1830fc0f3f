import type { AxiosRequestConfig, AxiosResponse } from 'axios';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** How often the request may be repeated after a time-out or a server error. */
    retry?: number;
    /** The repeats made so far. Only the retry handler writes it. */
    _retryCount?: number;
  }
}

export type HttpRequestOptions = Omit<AxiosRequestConfig, 'url' | 'headers'> & {
  /** The route, relative to the prefix. */
  url: string;
  /** Takes the place of the service's API root. */
  prefix?: string;
  headers?: Record<string, string | undefined>;
};

export type HttpResponse<Body = unknown> = AxiosResponse<Body>;
