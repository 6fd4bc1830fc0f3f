/*
 * Answers open routes about versions: a ping, whether a given version may still be used, and
 * whether it is blocked for a type of app. The block rules come from the database at each call.
 */
import { getVersionValidationRoute, VERSION_STATUS_ROUTE } from '#common/api/versionApi.ts';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { isNewerVersion } from '#common/utils/versionNumbers.ts';
import { readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { isVersionBlocked } from '../admin/versionRules.ts';

/**
 * Only a newer APP_VERSION makes a client outdated, so an equal version counts as up to date.
 */
const validateVersion = ({ db, params }: GuestCall) => ({
  safe: !isVersionBlocked(db, params.version),
  upToDate: !isNewerVersion(APP_VERSION, params.version ?? ''),
});

/**
 * A key that is repeated in the query arrives as a list, which readText refuses.
 */
const getStatus = ({ db, query }: GuestCall) => ({
  isBlocked: isVersionBlocked(db, readText(query, 'version'), readText(query, 'appType')),
});

export const versionRoutes: Route[] = [
  { method: 'GET', path: 'ping', access: 'open', handle: () => ({ success: true }) },
  { method: 'GET', path: getVersionValidationRoute(':version'), access: 'open', handle: validateVersion },
  { method: 'GET', path: VERSION_STATUS_ROUTE, access: 'open', handle: getStatus },
];
