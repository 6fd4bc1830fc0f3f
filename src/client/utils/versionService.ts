import {
  getVersionValidationRoute,
  VERSION_STATUS_ROUTE,
  type VersionStatusResponse,
  type VersionValidationResponse,
} from '#common/api/versionApi.ts';
import type { ApplicationType } from '#common/platform/platformTypes.ts';
import { http } from './services/http/http.ts';

export const validateAppVersion = async (version: string): Promise<Partial<VersionValidationResponse>> =>
  (await http<VersionValidationResponse>({ url: getVersionValidationRoute(version) })).data || {};

/** No answer counts as safe, so that an outage never forces an update. */
export const validateAppVersionIsSafe = (version: string) =>
  validateAppVersion(version).then(
    ({ safe }) => Boolean(safe),
    () => true,
  );

export async function checkVersionBlockedStatus(version: string, appType: ApplicationType) {
  const { data } = await http<VersionStatusResponse | null>({
    url: VERSION_STATUS_ROUTE,
    params: { version, appType },
  });
  return Boolean(data?.isBlocked);
}
