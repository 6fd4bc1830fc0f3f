import { REQUEST_VERIFICATION_ROUTE, VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { http } from '../utils/services/http/http.ts';

export const resendVerificationEmail = () => http({ url: REQUEST_VERIFICATION_ROUTE, timeout: 11 * SECOND });

export const verifyEmail = (code?: string) => http({ method: METHODS.POST, url: VERIFY_EMAIL_ROUTE, data: { code } });
