import type { FieldError } from '#common/validation/validationTypes.ts';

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
  modifiedSinceLastSubmit?: boolean;
};

export const shouldDisableSubmitButton = (form: SubmitState) =>
  Boolean(form.submitting || form.hasValidationErrors || (form.hasSubmitErrors && !form.modifiedSinceLastSubmit));

/** Ties a field's message to its input for screen readers. */
export const getFieldMessageId = (name: string) => `${name}-message`;

export const getErrorAttributes = (name: string, error: FieldError | undefined) => ({
  'aria-invalid': error ? true : undefined,
  'aria-describedby': error?.message ? getFieldMessageId(name) : undefined,
});
