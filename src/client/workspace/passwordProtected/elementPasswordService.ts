import {
  getValidatePasswordRoute,
  getValidatePreviewPasswordRoute,
  type ValidatePasswordResponse,
} from '#common/api/permissionsApi.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { http } from '../../utils/services/http/http.ts';

type PasswordRequest = { elementId: string; permissionId: string | undefined; password: string };

export async function validatePermissionPasswordHttp({ elementId, ...data }: PasswordRequest) {
  try {
    const url = getValidatePasswordRoute(elementId);
    return (await http<ValidatePasswordResponse>({ url, method: 'post', data })).data;
  } catch (error) {
    const errorMessage = 'Failed to validate published password';
    manuallyReportError({ errorMessage, error, level: ROLLBAR_LEVELS.INFO, sensitive: true });
    throw error;
  }
}

export const validatePreviewPasswordHttp = async ({ elementId, ...data }: PasswordRequest) =>
  (await http<{ success: boolean }>({ url: getValidatePreviewPasswordRoute(elementId), method: 'post', data })).data;
