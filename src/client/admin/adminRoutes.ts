import { lazyView } from '../routing/lazyView.tsx';
import type { RouteRecord } from '../routing/matchRoutes.ts';
import { AdminDashboardUsersIndex } from './search/AdminDashboardUsersIndex.tsx';

const UserSummary = lazyView(() => import('./user/AdminDashboardUserSummary.tsx'), 'AdminDashboardUserSummary');
const ElementPage = lazyView(() => import('./element/AdminDashboardElement.tsx'), 'AdminDashboardElement');
const Experiments = lazyView(() => import('./experiments/AdminDashboardExperiments.tsx'), 'AdminDashboardExperiments');
const IPAddresses = lazyView(() => import('./ipAddresses/AdminDashboardIPAddresses.tsx'), 'AdminDashboardIPAddresses');
const ContentReports = lazyView(
  () => import('./contentReports/AdminDashboardContentReports.tsx'),
  'AdminDashboardContentReports',
);
const AppVersions = lazyView(() => import('./appVersions/AdminDashboardAppVersions.tsx'), 'AdminDashboardAppVersions');
const Icons = lazyView(() => import('./icons/AdminIconManager.tsx'), 'AdminIconManager');
const ActivityDigest = lazyView(
  () => import('./activityDigest/AdminDashboardActivityDigest.tsx'),
  'AdminDashboardActivityDigest',
);
const ModerationReports = lazyView(
  () => import('./aiModerationReports/AdminAiModerationReports.tsx'),
  'AdminAiModerationReports',
);
const Referrals = lazyView(
  () => import('./marketing/AdminDashboardInfluencerReferrals.tsx'),
  'AdminDashboardInfluencerReferrals',
);
const Campaigns = lazyView(
  () => import('./marketing/AdminDashboardMarketingCampaigns.tsx'),
  'AdminDashboardMarketingCampaigns',
);
const AccessLog = lazyView(() => import('./accessLog/AdminDashboardAccessLog.tsx'), 'AdminDashboardAccessLog');

/** A route with a label stands in the navigation. `navClass` names the entry's pictogram. */
type AdminRoute = RouteRecord & { path: string; label?: string; navClass?: string };

/** The pages below the console's own path. The frame matches them, so that this table stays out of the first bundle. */
export const ADMIN_ROUTES: readonly AdminRoute[] = [
  { path: '', component: AdminDashboardUsersIndex, hasUserSearch: true, label: 'Users', navClass: 'nav-user' },
  { path: 'users/:userId', component: UserSummary, hasUserSearch: true },
  { path: 'elements/:elementId', component: ElementPage },
  { path: 'experiments', component: Experiments, label: 'Experiments', navClass: 'nav-experiments' },
  { path: 'ip-addresses', component: IPAddresses, label: 'Blocked IP Addresses', navClass: 'nav-ip-address' },
  { path: 'icons', component: Icons, label: 'Icon manager', navClass: 'nav-icon-manager' },
  {
    path: 'content-reports/:reportId?',
    component: ContentReports,
    label: 'Content reports',
    navClass: 'nav-icon-content-reports',
  },
  {
    path: 'activity-digest',
    component: ActivityDigest,
    label: 'Activity digest',
    navClass: 'nav-icon-activity-digest',
  },
  {
    path: 'ai-moderation-reports',
    component: ModerationReports,
    label: 'AI moderation reports',
    navClass: 'nav-icon-ai-feedback-reports',
  },
  {
    path: 'influencer-referrals',
    component: Referrals,
    label: 'Influencer referrals',
    navClass: 'nav-icon-influencer',
  },
  {
    path: 'marketing-campaigns',
    component: Campaigns,
    label: 'Marketing campaigns',
    navClass: 'nav-icon-marketing-campaigns',
  },
  { path: 'app-version', component: AppVersions, label: 'Block app version', navClass: 'nav-app-version' },
  { path: 'access-log', component: AccessLog },
];
