import { getVersionValidationRoute, VERSION_STATUS_ROUTE } from '#common/api/versionApi.ts';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { isNewerVersion } from '#common/utils/versionNumbers.ts';
import type { GuestCall, Route } from '../../http/route.ts';

const validateVersion = ({ params }: GuestCall) => ({
  safe: true,
  upToDate: !isNewerVersion(APP_VERSION, params.version ?? ''),
});

// Only a rule makes a version unsafe or blocked, and the service keeps no such rules.
export const versionRoutes: Route[] = [
  { method: 'GET', path: 'ping', access: 'open', handle: () => ({ success: true }) },
  { method: 'GET', path: getVersionValidationRoute(':version'), access: 'open', handle: validateVersion },
  { method: 'GET', path: VERSION_STATUS_ROUTE, access: 'open', handle: () => ({ isBlocked: false }) },
];
