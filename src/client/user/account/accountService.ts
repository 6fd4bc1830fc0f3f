/*
 * Sends the requests that concern the account and its emails. The functions keep no state and
 * catch nothing, so a rejected request reaches the caller.
 */
import {
  type Credentials,
  EMAIL_CHANGE_ROUTE,
  EMAIL_PREFERENCES_ROUTE,
  type EmailChangeResponse,
  PASSWORD_VERIFY_ROUTE,
  type UnsubscribeRequest,
} from '#common/api/accountApi.ts';
import { CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { http } from '../../utils/services/http/http.ts';

export const verifyPassword = (data: Credentials) => http({ method: METHODS.POST, url: PASSWORD_VERIFY_ROUTE, data });

/**
 * Unwraps the response, so the caller gets the user it contains.
 */
export const requestEmailChange = async (data: Credentials) =>
  (await http<EmailChangeResponse>({ method: METHODS.PUT, url: EMAIL_CHANGE_ROUTE, data })).data.user;

/**
 * No user id is passed: the route stands for the current user, and the password goes along as
 * `data`.
 */
export const requestAccountDeletion = (password: string) =>
  http({ method: METHODS.DELETE, url: CURRENT_USER_ROUTE, data: { password } });

export const updateEmailPreferences = (data: UnsubscribeRequest) =>
  http({ method: METHODS.PUT, url: EMAIL_PREFERENCES_ROUTE, data });
