import { fieldValidationService } from './fieldValidationService.ts';
import type { FieldDefinition, FieldError } from './validationTypes.ts';

type FieldMeta = { submitFailed?: boolean; touched?: boolean };

const isFieldErrorVisible = (error: FieldError, { submitFailed, touched }: FieldMeta) =>
  (!error.hideBeforeSubmit || !!submitFailed) && (!error.hideIfTouched || !touched);

/** Makes a field's check. Given the field's state, it answers only with an error that is to be shown now. */
export const validateField =
  (field: FieldDefinition) =>
  (value: unknown, _allValues?: unknown, meta?: FieldMeta): FieldError | undefined => {
    const error = fieldValidationService(value, field);
    if (!error || !meta || Object.keys(meta).length === 0) return error;
    return isFieldErrorVisible(error, meta) ? error : undefined;
  };

/** The errors by field name. A form submits only when there are none. */
export const validateFields =
  (fields: readonly FieldDefinition[]) =>
  (values: Readonly<Record<string, unknown>>): Record<string, FieldError> =>
    Object.fromEntries(
      fields.flatMap((field) => {
        const error = fieldValidationService(values[field.name], field);
        return error ? [[field.name, error]] : [];
      }),
    );
