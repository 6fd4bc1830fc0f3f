import { getCurrentUserToken } from '#client/auth/authService.ts';
import { DEVICE_ID_LOCAL_STORAGE_KEY } from '#client/device/deviceService.ts';
import { createDeviceId } from '#client/device/deviceSessionIdCreator.ts';
import { type EarlyAnswers, getDesktopIntegration, hostGlobals } from '#client/platform/environment.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { getUnlockedLinks } from '#client/utils/permissions/unlockedLinks.ts';
import { BOARDS_ROUTE, type BoardsQuery } from '#common/api/elementsApi.ts';
import { getPermissionTokenRoute, type PermissionTokenResponse } from '#common/api/permissionsApi.ts';
import { CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { ELEMENT_ID_REGEX_STR } from '#common/uid/uidConstants.ts';
import { HEADERS } from '#common/utils/http/httpConstants.ts';
import type { RequestConfig } from '#common/utils/http/httpTypes.ts';
import { getApiRootUrl } from './http.ts';
import { getAddress } from './sendRequest.ts';

// The build writes this file into the page's head. It asks for the user and the board in the address while the other
// scripts are on their way, which take the answers from here by `takeEarlyAnswer`.

const BOARD_PATH = new RegExp(`^/${ELEMENT_ID_REGEX_STR}(/|$)`);

const token = getCurrentUserToken();
const answers: EarlyAnswers['answers'] = {};

async function fetchAnswer<Body>(address: string, follow?: (data: Body) => void) {
  const headers = {
    [HEADERS.ACCEPT_VERSION]: getClientConfig().appVersion ?? '',
    [HEADERS.CACHE_CONTROL]: 'no-cache',
    ...(token && { [HEADERS.AUTHORIZATION]: `Bearer ${token}` }),
  };
  const response = await fetch(address, { headers });
  if (!response.ok) return undefined;
  const data = await response.json();
  follow?.(data);
  return { response, data };
}

function ask<Body>(route: string, params?: RequestConfig['params'], follow?: (data: Body) => void) {
  const address = getAddress({ url: `${getApiRootUrl()}/${route}`, params });
  answers[address] = fetchAnswer(address, follow).catch(() => undefined);
}

function askForBoard(ids: string, access: Pick<BoardsQuery, 'deviceId' | 'tokens'> = {}) {
  // The order is that of `fetchBoard`. Under another address a guest's view would be counted twice.
  const { deviceId, tokens } = access;
  ask(BOARDS_ROUTE, { loadNextBoards: true, deviceId, loadAncestors: true, tokens, ids } satisfies BoardsQuery);
}

function askByLink(boardId: string, permissionId: string) {
  // This throws where nothing can be stored: the other scripts would count the view for another device.
  if (!token) localStorage[DEVICE_ID_LOCAL_STORAGE_KEY] ||= createDeviceId();
  const deviceId = token ? undefined : localStorage[DEVICE_ID_LOCAL_STORAGE_KEY];
  const follow = ({ token: tokens }: PermissionTokenResponse) => askForBoard(boardId, { deviceId, tokens });
  ask(getPermissionTokenRoute(encodeURIComponent(permissionId)), { elementId: boardId }, follow);
}

function askForAddressedBoard() {
  const boardId = BOARD_PATH.exec(location.pathname)?.[1];
  const query = new URLSearchParams(location.search);
  const permissionId = query.get(ROUTE_QUERY_KEYS.PERMISSION);
  // Whoever has given a board's password before holds more than the link.
  const hasTokens = query.has(ROUTE_QUERY_KEYS.PERMISSION_TOKENS) || getUnlockedLinks();
  // A page with a service worker starts from its snapshot, which lacks only what has changed. Guests have none.
  const hasNoSnapshot = !token || ('serviceWorker' in navigator && !navigator.serviceWorker.controller);
  if (!boardId || hasTokens || !hasNoSnapshot) return;

  if (permissionId) askByLink(boardId, permissionId);
  else if (token) askForBoard(boardId);
}

if (!getDesktopIntegration()) {
  try {
    askForAddressedBoard();
    if (token) ask(CURRENT_USER_ROUTE);
    hostGlobals.earlyAnswers = { token, answers };
  } catch {
    // The other scripts ask by themselves.
  }
}
