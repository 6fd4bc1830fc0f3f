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
// Without "http" or "www." only well-known endings count, or "Node.js" and "St.John" would be addresses.
const COMMON_ENDINGS =
  'com|org|net|edu|gov|info|biz|io|co|app|dev|ai|me|tv|fm|ly|gg|xyz|design|studio|blog|shop|' +
  'eu|uk|us|ca|au|nz|de|at|ch|fr|es|it|pt|nl|be|se|no|dk|fi|ie|cz|ru|ua|jp|cn|kr|in|br|mx|ar|za';
const WITH_SCHEME = String.raw`https?://(?:[^\s/?#@]{1,256}@)?(?:${LABEL}(?:\.${LABEL}){0,10}|\[[\da-f:]+\])`;
const WITHOUT_SCHEME = String.raw`www(?:\.${LABEL}){2,10}|(?:${LABEL}\.){1,10}(?:${COMMON_ENDINGS})(?![\p{L}\p{N}-])`;
const ORIGIN = String.raw`(?:${WITH_SCHEME}|${WITHOUT_SCHEME})(?::\d{1,5})?`;

/** A text that is one web address. No scheme but http and https passes. */
export const WEB_ADDRESS_REGEX = new RegExp(String.raw`^${ORIGIN}(?:[/?#]\S*)?$`, 'iu');

/** Finds web addresses in free text, less the punctuation after them. Global: use `search` or `matchAll`, not `test`. */
export const URL_REGEX = new RegExp(
  String.raw`(?<![\p{L}\p{N}@.-])${ORIGIN}(?:[/?#](?:[^\s()<>]|\([^\s()<>]*\))*(?<![.,;:!?'"]))?`,
  'giu',
);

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
