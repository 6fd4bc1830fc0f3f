import { REQUEST_VERIFICATION_ROUTE } from '#common/api/authApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { http } from '../utils/services/http/http.ts';

export const resendVerificationEmail = () => http({ url: REQUEST_VERIFICATION_ROUTE, timeout: 11 * SECOND });
