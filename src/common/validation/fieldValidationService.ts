import { isPlainObject } from 'es-toolkit';
import { ERROR, type FIELD_TYPES } from './validationConstants.ts';
import type { Validator } from './validationTypes.ts';
import { fieldError } from './validators/fieldError.ts';
import {
  emailValidator,
  htmlValidator,
  multiEmailValidator,
  passwordValidator,
  urlValidator,
  userTextValidator,
} from './validators/textValidators.ts';
import {
  dateValidator,
  elementIdValidator,
  numberValidator,
  objectIdValidator,
  selectValidator,
} from './validators/valueValidators.ts';

// The object's validator stands here because it runs the whole chain on each of its keys.
const objectValidator: Validator = (value, field) => {
  if (!value) return undefined;
  if (!isPlainObject(value)) return fieldError('object', 'Must be a plain object', { details: value });

  const details = (field?.keys ?? []).flatMap((key) => fieldValidationService(value[key.name], key) ?? []);
  return details.length > 0 ? fieldError('object', 'Object key validation failed', { details }) : undefined;
};

const TYPE_VALIDATORS: Partial<Record<string, Validator>> = {
  userText: userTextValidator,
  email: emailValidator,
  multiEmail: multiEmailValidator,
  password: passwordValidator,
  date: dateValidator,
  select: selectValidator,
  url: urlValidator,
  elementId: elementIdValidator,
  html: htmlValidator,
  object: objectValidator,
  objectId: objectIdValidator,
  number: numberValidator,
} satisfies Record<keyof typeof FIELD_TYPES, Validator>;

const maxLengthValidator: Validator = (value, field) =>
  field?.maxLength && (typeof value === 'string' || Array.isArray(value)) && value.length > field.maxLength
    ? fieldError('maxlength', `Must be less than ${field.maxLength} characters`)
    : undefined;

const requiredValidator: Validator = (value, field) =>
  field?.required && !value
    ? { name: 'required', type: ERROR, hideBeforeSubmit: true, hideIfTouched: true, fieldName: field.name }
    : undefined;

const typeValidator: Validator = (value, field) =>
  field?.type && !field.disableTypeValidation ? TYPE_VALIDATORS[field.type]?.(value, field) : undefined;

/** The first thing that is wrong with the value, if any. */
export const fieldValidationService: Validator = (value, field) =>
  maxLengthValidator(value, field) ?? requiredValidator(value, field) ?? typeValidator(value, field);
