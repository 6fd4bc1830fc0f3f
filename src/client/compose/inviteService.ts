import { SEND_INVITES_ROUTE } from '#common/api/mailApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { recaptchaVerify } from '../analytics/recaptchaVerify.ts';
import { http } from '../utils/services/http/http.ts';

export const sendInviteEmails = async (data: { emails: readonly string[]; message: string; referrerId?: string }) =>
  http({
    url: SEND_INVITES_ROUTE,
    method: 'post',
    timeout: 11 * SECOND,
    data: { ...data, recaptchaToken: await recaptchaVerify('invite') },
  });
