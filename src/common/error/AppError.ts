export type AppErrorOptions = {
  name?: string;
  message?: string;
  code?: string;
  type?: string;
  /** The status of the answer, as in HTTP. */
  status?: number;
  details?: Record<string, unknown>;
  [extra: string]: unknown;
};

export class AppError extends Error {
  readonly code: string | undefined;
  readonly type: string | undefined;
  readonly status: number;
  readonly details: Record<string, unknown> | undefined;
  /** The remaining options, such as a `displayMessage` meant for the user. */
  readonly inner: Record<string, unknown>;

  constructor({ name = 'ApplicationError', message, code, status = 400, details, ...inner }: AppErrorOptions = {}) {
    super(message);
    this.name = name;
    this.code = code;
    this.type = inner.type;
    this.status = status;
    this.details = details;
    this.inner = inner;
  }
}

export const isAppError = (value: unknown): value is AppError => value instanceof AppError;
