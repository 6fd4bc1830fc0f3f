import {
  PASSWORD_CHANGE_ROUTE,
  PASSWORD_CODE_ROUTE,
  PASSWORD_RESET_ROUTE,
  type PasswordChangeRequest,
  type ResetCodeResponse,
} from '#common/api/authApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { http } from '../../utils/services/http/http.ts';

export const reset = (email: string) =>
  http({ url: PASSWORD_RESET_ROUTE, method: METHODS.POST, data: { email: email.toLowerCase() } });

/** The code comes from a link that anybody can write: unescaped, its slashes would lead to other routes. */
export const getResetEmail = async (code: string) =>
  (await http<ResetCodeResponse>({ url: `${PASSWORD_CODE_ROUTE}/${encodeURIComponent(code)}` })).data.email;

export const changePassword = (data: PasswordChangeRequest) =>
  http({ url: PASSWORD_CHANGE_ROUTE, method: METHODS.PUT, data });
