import { FORM_ERROR } from 'final-form';
import type { FieldError } from '#common/validation/validationTypes.ts';
import type { PrimaryError } from './formSubmissionExceptionHandler.ts';

type FieldErrorState = {
  touched?: boolean;
  modifiedSinceLastSubmit?: boolean;
  error?: FieldError;
  submitError?: FieldError;
};

export function getError({ touched, modifiedSinceLastSubmit, error, submitError }: FieldErrorState) {
  if (!touched) return undefined;
  return submitError && !modifiedSinceLastSubmit ? submitError : error;
}

type SubmitState = {
  submitting?: boolean;
  hasValidationErrors?: boolean;
  hasSubmitErrors?: boolean;
  submitErrors?: Record<string, unknown>;
  modifiedSinceLastSubmit?: boolean;
};

const TRY_AGAIN_STATUSES = [408, 429];

/** Whether there was no answer, or one that blames the moment and not what was typed. */
function isWorthRepeating({ submitErrors = {} }: SubmitState) {
  const { [FORM_ERROR]: primary, ...fieldErrors } = submitErrors;
  if (typeof primary !== 'object' || !primary || Object.keys(fieldErrors).length > 0) return false;
  const { status }: PrimaryError = primary;
  return !status || status >= 500 || TRY_AGAIN_STATUSES.includes(status);
}

export function shouldDisableSubmitButton(form: SubmitState) {
  const awaitsChange = form.hasSubmitErrors && !form.modifiedSinceLastSubmit && !isWorthRepeating(form);
  return Boolean(form.submitting || form.hasValidationErrors || awaitsChange);
}

/** Ties a field's message to its input for screen readers. */
export const getFieldMessageId = (name: string) => `${name}-message`;

export const getErrorAttributes = (name: string, error: FieldError | undefined) => ({
  'aria-invalid': error ? true : undefined,
  'aria-describedby': error?.message ? getFieldMessageId(name) : undefined,
});
