import { mapValues, pickBy } from 'es-toolkit';
import { ValidationError } from '#common/error/ValidationError.ts';
import {
  DEFAULT_USER_INITIAL_EDUCATION,
  DEFAULT_USER_ONBOARDING,
  ONBOARDING_FLOW_IDS,
} from '#common/users/userEducationConstants.ts';
import { ERROR, PASSWORD_FIELD, REGISTRATION_FIELDS } from '#common/validation/validationConstants.ts';
import { validateFields } from '#common/validation/validationUtil.ts';
import { type Fields, readFields, readNumber, readText } from '../../http/input.ts';
import type { NewAccount } from '../users/createAccount.ts';

type Registration = NewAccount & { password: string; deviceId: string | null; inviteCode?: string };

const findFieldErrors = validateFields(Object.values(REGISTRATION_FIELDS));
const findPasswordErrors = validateFields([PASSWORD_FIELD]);

const MISSING_VALUE = 'Please fill in this field';

export const readEmail = (body: Fields) => readText(body, 'email')?.trim().toLowerCase() ?? '';

function requireValid(values: Fields, body: Fields) {
  const messages = mapValues(findFieldErrors(values), (error) => error.message ?? MISSING_VALUE);
  if (body.agreeToTerms !== true) messages.agreeToTerms = 'You must agree to the terms to create an account';
  if (Object.keys(messages).length === 0) return;

  const details = mapValues(messages, (message, field) => ({
    type: ERROR,
    message,
    value: field === 'password' ? undefined : body[field],
  }));
  throw new ValidationError({ message: 'Please check what you have entered.', details });
}

export function readNewPassword(body: Fields) {
  const password = readText(body, 'password') ?? '';
  const error = findPasswordErrors({ password }).password;
  if (error) throw new ValidationError({ field: 'password', message: error.message ?? MISSING_VALUE });
  return password;
}

export function readRegistration(body: Fields): Registration {
  const values = {
    givenName: readText(body, 'givenName')?.trim() ?? '',
    familyName: readText(body, 'familyName')?.trim() ?? '',
    email: readEmail(body),
    password: readText(body, 'password') ?? '',
  };
  requireValid(values, body);

  return {
    ...values,
    deviceId: readText(body, 'deviceId') ?? null,
    inviteCode: readText(body, 'inviteCode'),
    subscribeToProductUpdates: body.subscribeToProductUpdates === true,
    education: readNumber(body, 'initialEducation') ?? DEFAULT_USER_INITIAL_EDUCATION,
    onboarding: ONBOARDING_FLOW_IDS.find((id) => id === body.onboarding) ?? DEFAULT_USER_ONBOARDING,
    acquisition: {
      utm: pickBy(readFields(body.utm), (value) => typeof value === 'string'),
      referrerCode: readText(body, 'referrerCode'),
    },
  };
}
