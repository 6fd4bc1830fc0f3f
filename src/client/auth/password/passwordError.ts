import { propIn } from '#common/utils/immutableHelper.ts';
import { getResponseStatusCode, SERVICE_ERROR_PATH } from '../../utils/errorUtil.ts';

export type PasswordError = { message?: string; description?: string; code?: string };

/** Only a code is kept: the error itself holds the request, with the password. A request without an answer has none. */
export const toPasswordError = (error: unknown): PasswordError => ({
  code: propIn<string>([...SERVICE_ERROR_PATH, 'code'], error) ?? getResponseStatusCode(error)?.toString(),
});
