/*
 * Turns links opened in the native app into navigation. A link is first brought into web form and
 * parsed by parseOwnUrl. The e-mail verification address is then fetched and the page where it
 * ends is opened, a board or password-change address is opened directly, and everything else ends
 * in an alert.
 */
import { VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { logger } from '../logger/logger.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { parseOwnUrl } from '../routing/boardLinks.ts';
import { navigateToUrl } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import type { NativeBridge } from './nativeListeners.ts';

/**
 * Fourteen or fifteen letters and digits, then nothing, a further path, or a p parameter of
 * exactly eleven characters. So /1Ab2Cd3Ef4Gh5I?p=12345678901 matches, and with one digit less it
 * does not.
 */
const BOARD_ADDRESS = /^\/[a-z\d]{14,15}(\/.*|\?p=[a-z\d]{11}\/?)?$/i;
/** What the browser's app banner hands over. */
const APP_SCHEME_BOARD = /^quorvine:\/\/board(\/.*)$/;

const getRoute = ({ pathname, search }: URL) => pathname + search;

const shouldDirectlyNavigate = (url: URL) =>
  (url.pathname === ROUTE_PATHS.CHANGE_PASSWORD && url.searchParams.has('code')) || BOARD_ADDRESS.test(getRoute(url));

/** For a link on which the service acts: it redirects to the page that tells the outcome. */
const resolveLink =
  (url: URL): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const response = await getNativePlugin('Http')?.get({ url: url.href });
      // The final address is parsed like the link itself, so a redirect that parseOwnUrl turns
      // down opens nothing.
      const target = response && parseOwnUrl(response.url);
      if (target) dispatch(navigateToUrl(getRoute(target)));
    } catch (error) {
      logger.warn('An opened link could not be resolved', error);
    }
  };

const showInvalidUrlAlert = (link: string) =>
  getNativePlugin('Dialog')?.alert({ title: 'Sorry, this page could not be found', message: `URL: ${link}` });

export const attachDeepLinking: NativeBridge = ({ dispatch }) => [
  getNativePlugin('App')?.addListener('appUrlOpen', ({ url: link }) => {
    const url = parseOwnUrl(link.replace(APP_SCHEME_BOARD, `${getClientConfig().urlBase}$1`));
    if (url?.pathname === `/api/${VERIFY_EMAIL_ROUTE}`) void dispatch(resolveLink(url));
    else if (url && shouldDirectlyNavigate(url)) dispatch(navigateToUrl(getRoute(url)));
    else void showInvalidUrlAlert(link);
  }),
];
