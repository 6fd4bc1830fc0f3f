import { ERROR } from '../validationConstants.ts';
import type { FieldError } from '../validationTypes.ts';

export const fieldError = (name: string, message: string, extra?: Partial<FieldError>): FieldError => ({
  name,
  type: ERROR,
  message,
  ...extra,
});
