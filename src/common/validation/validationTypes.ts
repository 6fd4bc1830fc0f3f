export type FieldDefinition = {
  name: string;
  /** One of `FIELD_TYPES`; any other type, such as "checkbox", has no check of its own. */
  type?: string;
  required?: boolean;
  maxLength?: number;
  validValues?: readonly unknown[];
  /** The fields of an object. */
  keys?: readonly FieldDefinition[];
  disableTypeValidation?: boolean;
  hideBeforeSubmit?: boolean;
  allowIPAddress?: boolean;
};

export type FieldError = {
  name: string;
  type: string;
  /** The message. Absent for a missing value: the form words that itself. */
  message?: string;
  value?: unknown;
  hideBeforeSubmit?: boolean;
  hideIfTouched?: boolean;
  fieldName?: string;
  validValues?: string;
  details?: unknown;
};

export type Validator = (value: unknown, field?: Partial<FieldDefinition>) => FieldError | undefined;
