import {
  getValidatePasswordRoute,
  getValidatePreviewPasswordRoute,
  type ValidatePasswordResponse,
} from '#common/api/permissionsApi.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { http } from '../../utils/services/http/http.ts';

type PasswordRequest = { elementId: string; permissionId: string | undefined; password: string };

/** A failure is reported without the password. */
async function postPassword<Answer>(url: string, data: Omit<PasswordRequest, 'elementId'>) {
  try {
    return (await http<Answer>({ url, method: 'post', data })).data;
  } catch (error) {
    const errorMessage = 'Failed to validate published password';
    manuallyReportError({ errorMessage, error, level: ROLLBAR_LEVELS.INFO, sensitive: true });
    throw error;
  }
}

export const validatePermissionPasswordHttp = ({ elementId, ...data }: PasswordRequest) =>
  postPassword<ValidatePasswordResponse>(getValidatePasswordRoute(elementId), data);

export const validatePreviewPasswordHttp = ({ elementId, ...data }: PasswordRequest) =>
  postPassword<{ success: boolean }>(getValidatePreviewPasswordRoute(elementId), data);
