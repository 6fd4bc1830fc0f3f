import { LoginSuccessRedirect, RegisterSuccessRedirect } from '../auth/authSuccessRedirects.ts';
import {
  LoadableAppRegister,
  LoadableChangePassword,
  LoadableForgottenPassword,
  LoadableRegister,
  LoadableRegisterTerms,
} from '../auth/modals/loadableAuthViews.ts';
import { LoadableLogin } from '../auth/modals/login/LoadableLogin.ts';
import { LoadableComposeModalRoot } from '../compose/loadableComposeViews.ts';
import { LoadableElementModal, LoadableElementModalPreview } from '../element/modal/loadableElementModalViews.ts';
import { lazyView } from '../routing/lazyView.tsx';
import type { RouteRecord } from '../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { UnknownRoute } from '../routing/UnknownRoute.ts';
import { ACCOUNT_ROUTE } from '../user/account/accountModal/accountRoute.ts';
import { LoadableEmailUnsubscribeModal } from '../user/account/emailUnsubscribeModal/LoadableEmailUnsubscribeModal.ts';
import {
  EmailVerificationSuccessRoot,
  LoadableEmailVerificationFailureModal,
  LoadableEmailVerificationRequiredModal,
  LoadableVerifyEmailModal,
} from '../user/account/emailVerification/loadableVerificationViews.ts';
import { LoadableClearAppLocalCache } from '../workspace/localCache/LoadableClearAppLocalCache.ts';
import { PublishPreviewInit } from '../workspace/preview/PublishPreviewInit.tsx';
import { LoadableRouteShortcutsModal } from '../workspace/shortcuts/shortcutsModal/loadableShortcutsViews.ts';
import { WorkspaceInitContainer } from '../workspace/WorkspaceInitContainer.tsx';
import { AppInitContainer } from './AppInitContainer.tsx';

const LoadableBoardPreview = lazyView(
  () => import('../workspace/boardPreview/BoardPreviewWorkspace.tsx'),
  'BoardPreviewWorkspace',
);
const LoadableInstallPage = lazyView(() => import('../pwaApp/InstallPage.tsx'), 'InstallPage');
const LoadableAdminDashboard = lazyView(() => import('../admin/AdminDashboard.tsx'), 'AdminDashboard');
const LoadableReportContentModal = lazyView(
  () => import('../workspace/contentReport/ReportContentModal.tsx'),
  'ReportContentModal',
);
const LoadableSegmentPicker = lazyView(
  () => import('../user/account/onboarding/segmentPicker/SegmentPickerModalRoot.tsx'),
  'SegmentPickerModalRoot',
);
const loadOnboardingRedirects = () => import('../workspace/onboarding/OnboardingRedirects.tsx');
const LoadableOnboardingUrlRedirect = lazyView(loadOnboardingRedirects, 'OnboardingUrlRedirect');
const LoadableOnboardingClearRedirect = lazyView(loadOnboardingRedirects, 'OnboardingClearRedirect');

/** Shown in a modal over the current board. */
const MODAL_ROUTES: readonly RouteRecord[] = [
  { path: ROUTE_PATHS.ELEMENT, component: LoadableElementModal, noTransition: true },
  ACCOUNT_ROUTE,
  { path: ROUTE_PATHS.REPORT_CONTENT, component: LoadableReportContentModal },
  { path: ROUTE_PATHS.SEGMENT_PICKER, component: LoadableSegmentPicker, opensByItself: true },
  { path: ROUTE_PATHS.SHORTCUTS, component: LoadableRouteShortcutsModal },
  { path: ROUTE_PATHS.APP_REGISTER, component: LoadableAppRegister, overlay: true },
  {
    path: ROUTE_PATHS.COMPOSE,
    component: LoadableComposeModalRoot,
    childRoutes: [{ path: ROUTE_PATHS.COMPOSE_CONTACTS }],
  },
  {
    path: ROUTE_PATHS.PUBLISH_PREVIEW,
    component: PublishPreviewInit,
    noTransition: true,
    childRoutes: [{ path: ROUTE_PATHS.PUBLISH_PREVIEW_ELEMENT, component: LoadableElementModal }],
  },
  { path: ROUTE_PATHS.VERIFICATION_REQUIRED, component: LoadableEmailVerificationRequiredModal },
  { path: ROUTE_PATHS.MOBILE, childRoutes: [{ path: ROUTE_PATHS.MOBILE_QUICK_NOTES }] },
];

/** The first match wins: the board route takes any first segment, so it belongs after the routes with fixed names. */
export const ROUTES: readonly RouteRecord[] = [
  {
    path: ROUTE_PATHS.ROOT,
    component: AppInitContainer,
    childRoutes: [
      { path: ROUTE_PATHS.LOGIN, component: LoadableLogin },
      { path: ROUTE_PATHS.LOGIN_SUCCESS, component: LoginSuccessRedirect },
      { path: ROUTE_PATHS.REGISTER, component: LoadableRegister },
      { path: ROUTE_PATHS.REGISTER_SUCCESS, component: RegisterSuccessRedirect },
      { path: ROUTE_PATHS.REGISTER_TERMS, component: LoadableRegisterTerms },
      { path: ROUTE_PATHS.FORGOTTEN_PASSWORD, component: LoadableForgottenPassword },
      { path: ROUTE_PATHS.CHANGE_PASSWORD, component: LoadableChangePassword },
      { path: ROUTE_PATHS.VERIFY_EMAIL, component: LoadableVerifyEmailModal },
      { path: ROUTE_PATHS.VERIFICATION_SUCCESS, component: EmailVerificationSuccessRoot },
      { path: ROUTE_PATHS.VERIFICATION_FAILURE, component: LoadableEmailVerificationFailureModal },
      { path: ROUTE_PATHS.UNSUBSCRIBE, component: LoadableEmailUnsubscribeModal },
      { path: ROUTE_PATHS.INSTALL, component: LoadableInstallPage },
      { path: ROUTE_PATHS.ONBOARDING, component: LoadableOnboardingUrlRedirect },
      { path: ROUTE_PATHS.CLEAR_ONBOARDING, component: LoadableOnboardingClearRedirect },
      { path: ROUTE_PATHS.CLEAR_LOCAL_CACHE, component: LoadableClearAppLocalCache },
      { path: ROUTE_PATHS.ADMIN, component: LoadableAdminDashboard, childRoutes: [{ path: '*' }] },
      { path: ROUTE_PATHS.ELEMENT_PREVIEW, component: LoadableElementModalPreview },
      { path: ROUTE_PATHS.BOARD_PREVIEW, component: LoadableBoardPreview },
      { path: '', component: WorkspaceInitContainer, childRoutes: MODAL_ROUTES },
      { path: ROUTE_PATHS.BOARD, component: WorkspaceInitContainer },
      { path: '*', component: UnknownRoute },
    ],
  },
];
