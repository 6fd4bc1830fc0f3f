import { randomUUID } from 'node:crypto';
import { REGISTER_ROUTE, type RegisterRequest, type TokenResponse, VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { OUTBOX_ROUTE, type OutboxResponse } from '#common/api/mailApi.ts';
import { CURRENT_USER_ROUTE, type CurrentUserResponse } from '#common/api/usersApi.ts';
import { ONBOARDING_EDUCATION_ALL } from '#common/users/userEducationConstants.ts';
import { readOutboxKey } from '../app/components/mail/outboxKey.ts';

export type ApiRequest = { token?: string; method?: string; body?: unknown; headers?: Record<string, string> };

type Refusal = {
  error: { code: string; name: string; message: string; details?: Record<string, { message?: string }> };
};

/** With a body the method is POST unless another is given. */
export async function callApi<Body = unknown>(origin: string, route: string, request: ApiRequest = {}) {
  const { token, body, method = body ? 'POST' : 'GET', headers } = request;
  const response = await fetch(`${origin}/api/${route}`, {
    method,
    body: body ? JSON.stringify(body) : undefined,
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }), ...headers },
  });
  return { status: response.status, headers: response.headers, body: (await response.json()) as Body & Refusal };
}

export const buildRegistration = (fields: Partial<RegisterRequest> = {}): RegisterRequest => ({
  givenName: 'Ada',
  familyName: 'Tester',
  email: `${randomUUID()}@example.com`,
  password: 'correct horse',
  agreeToTerms: true,
  ...fields,
});

/** A new account, signed in. It has seen the tour and every explanation, unless `initialEducation` says otherwise. */
export async function signUp(origin: string, fields: Partial<RegisterRequest> = {}) {
  const registration = buildRegistration({ initialEducation: ONBOARDING_EDUCATION_ALL, ...fields });
  const { token, error } = (await callApi<TokenResponse>(origin, REGISTER_ROUTE, { body: registration })).body;
  if (!token) throw new Error(`The sign-up was refused: ${JSON.stringify(error)}`);

  const { user } = (await callApi<CurrentUserResponse>(origin, CURRENT_USER_ROUTE, { token })).body;
  const { email, password } = registration;
  return { token, user, email, password, userId: user._id, homeId: user.rootBoardId ?? '' };
}

export type TestAccount = Awaited<ReturnType<typeof signUp>>;

const outboxKeys = new Map<string, string>();

/** For whatever starts a service, so that the functions below can read the mails of it. */
export const noteOutboxKey = (origin: string, dataDir: string) => void outboxKeys.set(origin, readOutboxKey(dataDir));

export const getOutboxKey = (origin: string) => outboxKeys.get(origin) ?? '';

export async function getMailsTo(origin: string, email: string) {
  const { body } = await callApi<OutboxResponse>(origin, OUTBOX_ROUTE, { token: getOutboxKey(origin) });
  return body.mails.filter(({ to }) => to === email);
}

/** The link in the newest mail to an address. */
export async function getMailedLink(origin: string, email: string) {
  const link = (await getMailsTo(origin, email))[0]?.links[0];
  if (!link) throw new Error(`There is no mail to ${email}.`);
  return new URL(link);
}

/** Does what the button does on the page to which the link leads, where the account is logged in. */
export const verifyByLink = ({ origin, searchParams }: URL, { token }: { token?: string }) =>
  callApi(origin, VERIFY_EMAIL_ROUTE, { token, body: { code: searchParams.get('code') } });

export async function signUpVerified(origin: string) {
  const account = await signUp(origin);
  await verifyByLink(await getMailedLink(origin, account.email), account);
  return account;
}
