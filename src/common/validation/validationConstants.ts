import type { FieldDefinition } from './validationTypes.ts';

/** The type of a message that marks a field as wrong. */
export const ERROR = 'ERROR';

export const FIELD_TYPES = {
  userText: 'userText',
  email: 'email',
  multiEmail: 'multiEmail',
  password: 'password',
  date: 'date',
  select: 'select',
  url: 'url',
  elementId: 'elementId',
  html: 'html',
  object: 'object',
  objectId: 'objectId',
  number: 'number',
} as const;

export const MIN_PASSWORD_LENGTH = 6;

const LABEL = String.raw`[\p{L}\p{N}][\p{L}\p{N}\p{M}-]{0,62}`;
export const NEVER_URL_REGEX = /^\s*(?:javascript|data|vbscript|file|blob):/i;

export const EMAIL_REGEX = new RegExp(String.raw`^[^\s@<>()[\],;:"\\]+@(?:${LABEL}\.)+\p{L}[\p{L}\p{N}\p{M}-]+$`, 'u');

export const EMAIL_FIELD = {
  name: 'email',
  type: 'email',
  required: true,
  maxLength: 254,
  hideBeforeSubmit: true,
} as const satisfies FieldDefinition;

export const PASSWORD_FIELD = {
  name: 'password',
  type: 'password',
  required: true,
  maxLength: 128,
} as const satisfies FieldDefinition;

/** A password that is too short is simply a wrong one. */
export const LOGIN_PASSWORD_FIELD = {
  ...PASSWORD_FIELD,
  disableTypeValidation: true,
} as const satisfies FieldDefinition;

export const LOGIN_FIELDS = [EMAIL_FIELD, LOGIN_PASSWORD_FIELD] as const;

export const REGISTRATION_FIELDS = {
  givenName: { name: 'givenName', type: 'userText', required: true, maxLength: 100 },
  familyName: { name: 'familyName', type: 'userText', required: true, maxLength: 100 },
  email: EMAIL_FIELD,
  password: PASSWORD_FIELD,
  agreeToTerms: { name: 'agreeToTerms', type: 'checkbox' },
  subscribeToProductUpdates: { name: 'subscribeToProductUpdates', type: 'checkbox' },
  inviteCode: { name: 'inviteCode', type: 'text', maxLength: 100 },
} as const satisfies Record<string, FieldDefinition>;
