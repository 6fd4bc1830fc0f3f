import { mapValues } from 'es-toolkit';
import { ValidationError } from '#common/error/ValidationError.ts';
import {
  DEFAULT_USER_INITIAL_EDUCATION,
  DEFAULT_USER_ONBOARDING,
  ONBOARDING_FLOW_IDS,
} from '#common/users/userEducationConstants.ts';
import { EMAIL_FIELD, ERROR, PASSWORD_FIELD, REGISTRATION_FIELDS } from '#common/validation/validationConstants.ts';
import type { FieldDefinition } from '#common/validation/validationTypes.ts';
import { validateFields } from '#common/validation/validationUtil.ts';
import { type Fields, readNumber, readText } from '../../http/input.ts';
import { lenient, record, shortText, textUpTo } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import type { NewAccount } from '../users/createAccount.ts';

type Registration = NewAccount & { password: string; deviceId: string | null; inviteCode?: string };

const findFieldErrors = validateFields(Object.values(REGISTRATION_FIELDS));

const campaignText = lenient(textUpTo(250));

/** What an advertisement's address tells of where somebody came from. */
const parseCampaign = lenient(
  record({
    utm_source: campaignText,
    utm_medium: campaignText,
    utm_campaign: campaignText,
    utm_term: campaignText,
    utm_content: campaignText,
  }),
);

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

function requireValidField(field: FieldDefinition, value: string) {
  const error = validateFields([field])({ [field.name]: value })[field.name];
  if (error) throw new ValidationError({ field: field.name, message: error.message ?? MISSING_VALUE });
  return value;
}

export const readNewPassword = (body: Fields) => requireValidField(PASSWORD_FIELD, readText(body, 'password') ?? '');

export const readNewEmail = (body: Fields) => requireValidField(EMAIL_FIELD, readEmail(body));

export function requireFreeEmail(users: Stores['users'], email: string) {
  if (!users.getByEmail(email)) return;
  throw new ValidationError({ field: 'email', value: email, message: 'An account with this email already exists.' });
}

export const readDeviceId = (body: Fields) => lenient(shortText)(body.deviceId) ?? null;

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
    deviceId: readDeviceId(body),
    inviteCode: readText(body, 'inviteCode'),
    subscribeToProductUpdates: body.subscribeToProductUpdates === true,
    education: readNumber(body, 'initialEducation') ?? DEFAULT_USER_INITIAL_EDUCATION,
    onboarding: ONBOARDING_FLOW_IDS.find((id) => id === body.onboarding) ?? DEFAULT_USER_ONBOARDING,
    acquisition: {
      utm: parseCampaign(body.utm) ?? {},
      referrerCode: campaignText(body.referrerCode),
    },
  };
}
