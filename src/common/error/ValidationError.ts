import { ERROR } from '../validation/validationConstants.ts';
import { AppError, type AppErrorOptions } from './AppError.ts';
import { RESPONSE_ERROR } from './errorConstants.ts';

type ValidationErrorOptions = AppErrorOptions & {
  field?: string;
  fields?: readonly string[];
  value?: unknown;
  /** Whether to show the message once under the form instead of beside each field. */
  showPrimaryError?: boolean;
};

function describeFields({ field, fields = [], message, value, showPrimaryError }: ValidationErrorOptions) {
  const entry = showPrimaryError ? { type: ERROR, value } : { type: ERROR, message, value };
  return Object.fromEntries([field, ...fields].filter(Boolean).map((name) => [name, entry]));
}

export class ValidationError extends AppError {
  constructor(options: ValidationErrorOptions) {
    super({
      ...options,
      name: 'ValidationError',
      status: 400,
      code: options.code ?? RESPONSE_ERROR.VALIDATION_FAILURE,
      details: options.details ?? describeFields(options),
    });
  }
}
