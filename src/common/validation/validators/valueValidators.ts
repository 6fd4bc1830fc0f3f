import { isElementId } from '../../uid/idValidator.ts';
import type { Validator } from '../validationTypes.ts';
import { fieldError } from './fieldError.ts';

export const checkForHexRegExp = /^[0-9a-fA-F]{24}$/;
const RAW_OBJECT_ID_LENGTH = 12;

const readLeadingNumber = (value: unknown) => Number.parseInt(String(value), 10);

export const numberValidator: Validator = (value) =>
  value && Number.isNaN(readLeadingNumber(value)) ? fieldError('number', 'Not a valid number') : undefined;

export const dateValidator: Validator = (value) =>
  value && Number.isNaN(new Date(readLeadingNumber(value)).getTime())
    ? fieldError('date', 'Not a valid date')
    : undefined;

export const selectValidator: Validator = (value, field) => {
  if (!value || !field?.validValues || field.validValues.includes(value)) return undefined;

  const validValues = field.validValues.join(',');
  const message = `Not a valid ${field.name} value [${value}].  Valid values are [${validValues}]`;
  return fieldError('select', message, { validValues, value });
};

export const elementIdValidator: Validator = (value) =>
  !value || isElementId(value) ? undefined : fieldError('elementId', 'Not a valid elementId');

const isObjectId = (value: unknown) =>
  typeof value === 'number' ||
  (typeof value === 'string' && (value.length === RAW_OBJECT_ID_LENGTH || checkForHexRegExp.test(value)));

export const objectIdValidator: Validator = (value) =>
  !value || isObjectId(value) ? undefined : fieldError('objectId', 'Not a valid objectId', { value });
