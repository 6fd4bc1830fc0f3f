import { union } from 'es-toolkit';

export const GOOGLE_SCOPES = {
  openId: 'openid email profile',
  contacts_read_only: 'https://www.googleapis.com/auth/contacts.readonly',
} as const;

export const ACCESS_TYPES = { online: 'online', offline: 'offline' } as const;
export const PROMPT = { consent: 'consent' } as const;

/** As a text, the scopes are separated by blanks. */
type Scopes = string | readonly string[];

export const convertToScopeArray = (scopes: Scopes) =>
  typeof scopes === 'string' ? scopes.split(' ').filter(Boolean) : scopes;

export function hasScope(granted: Scopes | null | undefined, scope?: string): boolean {
  if (granted === null || granted === undefined) return false;
  return !scope || convertToScopeArray(granted).includes(scope);
}

export const addScope = (scopes: Scopes = '', added: Scopes = '') =>
  union(convertToScopeArray(scopes), convertToScopeArray(added)).join(' ');
