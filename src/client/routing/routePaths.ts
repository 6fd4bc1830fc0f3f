import { UNSUBSCRIBE_PAGE } from '#common/api/accountApi.ts';
import { AUTH_PAGES } from '#common/api/authApi.ts';
import { type QueryParams, withQuery } from './locationUtils.ts';
import { fillPath } from './pathPattern.ts';
import { ROUTE_QUERY_KEYS } from './routingConstants.ts';

/** Marks the routes that show one element in a modal. */
const ROUTE_MODAL_SEGMENT = 'element';

export const ROUTE_PATHS = {
  ROOT: '/',
  BOARD: '/:currentBoardId/:slug?',
  ELEMENT: `/${ROUTE_MODAL_SEGMENT}/:elementId`,
  BOARD_PREVIEW: '/preview/:currentBoardId',
  ELEMENT_PREVIEW: `/preview/${ROUTE_MODAL_SEGMENT}/:elementId`,
  PUBLISH_PREVIEW: '/publish-preview/:currentBoardId',
  PUBLISH_PREVIEW_ELEMENT: `/publish-preview/:currentBoardId/${ROUTE_MODAL_SEGMENT}/:elementId`,
  COMPOSE: '/compose',
  COMPOSE_CONTACTS: '/compose/contacts',
  REPORT_CONTENT: '/report-content/:boardId',
  ...AUTH_PAGES,
  LOGIN_SUCCESS: '/login-success',
  REGISTER_TERMS: '/register-terms',
  REGISTER_SUCCESS: '/register-success',
  APP_REGISTER: '/app-register',
  VERIFICATION_REQUIRED: '/verification-required',
  SEGMENT_PICKER: '/segment-picker',
  ONBOARDING: '/onboarding',
  CLEAR_ONBOARDING: '/clear-onboarding',
  SHORTCUTS: '/shortcuts',
  ACCOUNT: '/account',
  ACCOUNT_SETTINGS: '/account/settings',
  ACCOUNT_DELETION: '/account/settings/delete',
  ACCOUNT_NOTIFICATIONS: '/account/notifications',
  UNSUBSCRIBE: UNSUBSCRIBE_PAGE,
  CLEAR_LOCAL_CACHE: '/clear-cache',
  INSTALL: '/install',
  ADMIN: '/admin',
  MOBILE: '/mobile',
  MOBILE_QUICK_NOTES: '/mobile/quick-notes',
} as const;

const MODALS_OVER_BOARD = (
  ['ELEMENT', 'ACCOUNT', 'COMPOSE', 'REPORT_CONTENT', 'SEGMENT_PICKER', 'SHORTCUTS', 'VERIFICATION_REQUIRED'] as const
).map((route) => ROUTE_PATHS[route].split('/')[1]);

/** Whether the address opens something over the board in view, which stays as it is. */
export const isModalOverBoard = (pathname: string) => MODALS_OVER_BOARD.includes(pathname.split('/')[1]);

export type BoardAddress = {
  boardId: string;
  slug?: string;
  permissionId?: string | null;
  query?: QueryParams;
};

export const buildBoardUrl = ({ boardId, slug, permissionId, query }: BoardAddress) =>
  withQuery(fillPath(ROUTE_PATHS.BOARD, { currentBoardId: boardId, slug }), {
    ...query,
    [ROUTE_QUERY_KEYS.PERMISSION]: permissionId || undefined,
  });

export const buildElementUrl = (elementId: string, query?: QueryParams) =>
  withQuery(fillPath(ROUTE_PATHS.ELEMENT, { elementId }), query);

export const buildPublishPreviewUrl = (currentBoardId: string, elementId?: string) =>
  fillPath(elementId ? ROUTE_PATHS.PUBLISH_PREVIEW_ELEMENT : ROUTE_PATHS.PUBLISH_PREVIEW, {
    currentBoardId,
    elementId,
  });

export const startsWithPreview = (pathname: string) => pathname.startsWith('/preview');
export const startsWithPublishPreview = (pathname: string) => pathname.startsWith('/publish-preview');
