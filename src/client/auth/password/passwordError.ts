import { getResponseStatusCode } from '../../utils/errorUtil.ts';
import { getHttpErrorCode } from '../../utils/services/http/httpErrorDetail.ts';

export type PasswordError = { message?: string; description?: string; code?: string };

/** Only a code is kept: the error itself holds the request, with the password. A request without an answer has none. */
export const toPasswordError = (error: unknown): PasswordError => ({
  code: getHttpErrorCode(error) ?? getResponseStatusCode(error)?.toString(),
});
