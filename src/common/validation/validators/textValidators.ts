import { branchSingular, formatNameList, splitEmailAddresses } from '../../utils/stringUtil.ts';
import { EMAIL_REGEX, MIN_PASSWORD_LENGTH, NEVER_URL_REGEX } from '../validationConstants.ts';
import type { Validator } from '../validationTypes.ts';
import { findWebAddresses, isWebAddress } from '../webAddresses.ts';
import { fieldError } from './fieldError.ts';
import { isValidIp } from './ipValidator.ts';

const DEFAULT_USER_TEXT_FIELD = { maxLength: 500 };
const HTML_TAG_REGEX = /<[^>]+>/;
const EMAIL_IN_TEXT_REGEX = /[\w.-]@[\w.-]+\.[\w-]/;

// A request's body may hold anything, and a list of one address would match as that address.
const matches = (pattern: RegExp, value: unknown) => typeof value === 'string' && pattern.test(value);

function findUserTextProblem(text: unknown, maxLength: number | undefined) {
  if (typeof text !== 'string') return 'Contains invalid characters';
  if (maxLength && text.length > maxLength) return `Max length is ${maxLength} characters`;
  if (HTML_TAG_REGEX.test(text)) return 'Contains invalid characters';
  if (EMAIL_IN_TEXT_REGEX.test(text)) return 'Cannot include email addresses';
  return findWebAddresses(text).length > 0 ? 'Cannot include urls' : undefined;
}

export const userTextValidator: Validator = (value, field = DEFAULT_USER_TEXT_FIELD) => {
  const problem = value ? findUserTextProblem(value, field.maxLength) : undefined;
  if (!problem) return undefined;
  return fieldError(field.name ?? 'email', problem, { value, hideBeforeSubmit: field.hideBeforeSubmit });
};

export const emailValidator: Validator = (value, field) =>
  !value || matches(EMAIL_REGEX, value)
    ? undefined
    : fieldError('email', 'Not a valid email', { value, hideBeforeSubmit: field?.hideBeforeSubmit });

export const multiEmailValidator: Validator = (value) => {
  const invalid = splitEmailAddresses(String(value || '')).filter((address) => emailValidator(address));
  if (invalid.length === 0) return undefined;

  const verdict = branchSingular('is an invalid email', 'are invalid emails', invalid.length);
  return fieldError('email', `${formatNameList(invalid)} ${verdict}`, { value: invalid, hideBeforeSubmit: true });
};

export const passwordValidator: Validator = (value) =>
  !value || (typeof value === 'string' && value.length >= MIN_PASSWORD_LENGTH)
    ? undefined
    : fieldError('password', `Must be at least ${MIN_PASSWORD_LENGTH} characters`);

function isUrl(text: string, allowIPAddress = false) {
  if (NEVER_URL_REGEX.test(text) || (!text.includes('/') && EMAIL_REGEX.test(text))) return false;
  return isWebAddress(text) || (allowIPAddress && isValidIp(text));
}

export const urlValidator: Validator = (value, field) =>
  !value || (typeof value === 'string' && isUrl(value, field?.allowIPAddress))
    ? undefined
    : fieldError('url', 'Not a valid url');

export const htmlValidator: Validator = (value) =>
  !value || typeof value === 'string' ? undefined : fieldError('object', 'Must be a string');
