/*
 * Fetches link tokens, singly or in bulk, and the permissions of a board. The requests share
 * `requestPermissions`, which returns the body of the answer and reports a failure before passing
 * it on. Storing the results is left to the calling thunks.
 */
import {
  type BoardPermissionsResponse,
  getBoardPermissionsRoute,
  getPermissionTokenRoute,
  PERMISSION_TOKENS_ROUTE,
  type PermissionTokenResponse,
  type PermissionTokensResponse,
} from '#common/api/permissionsApi.ts';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import type { HttpRequestOptions } from '#common/utils/http/httpTypes.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { http } from '../services/http/http.ts';
import { getUnlockedLinks } from './unlockedLinks.ts';

async function requestPermissions<Body>(options: HttpRequestOptions) {
  try {
    return (await http<Body>(options)).data;
  } catch (error) {
    manuallyReportError({ errorMessage: 'Unable to retrieve permissions', error });
    // Rethrown because callers decide by the status: `exchangePermissionId` passes over a 4xx and
    // rejects on the rest.
    throw error;
  }
}

export function fetchPermissionIdToken({ permissionId, elementId }: { permissionId: string; elementId: string }) {
  // Read anew for each request, so a password given since the last one counts. Without kept tokens
  // the header is left out.
  const unlockedLinks = getUnlockedLinks();
  return requestPermissions<PermissionTokenResponse>({
    // The id comes from the address, where anything can stand.
    url: getPermissionTokenRoute(encodeURIComponent(permissionId)),
    params: { elementId },
    headers: unlockedLinks ? { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: unlockedLinks } : {},
  });
}

export type PermissionIdsRequest = { permissionIds?: readonly string[]; elementIds: readonly string[] };

/** The two lists are independent sets: position does not pair them. */
export async function fetchMultiplePermissionIdTokens({ permissionIds, elementIds }: PermissionIdsRequest) {
  // Without ids nothing is sent, and `fetchPermissions` treats null as an empty list of tokens.
  if (!permissionIds?.length) return null;
  return requestPermissions<PermissionTokensResponse>({
    url: PERMISSION_TOKENS_ROUTE,
    params: { ids: permissionIds.join(','), elementIds: elementIds.join(',') },
  });
}

export const fetchBoardPermissions = (boardId: string) =>
  requestPermissions<BoardPermissionsResponse>({ url: getBoardPermissionsRoute(boardId) });
