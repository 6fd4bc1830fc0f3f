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

/** Below the console's own path. The frame matches them, so that the table stays out of the first bundle. */
export const ADMIN_ROUTES: readonly RouteRecord[] = [
  { path: '', component: AdminDashboardUsersIndex, hasUserSearch: true },
  { path: 'users/:userId', component: UserSummary, hasUserSearch: true },
  { path: 'elements/:elementId', component: ElementPage },
  { path: 'experiments', component: Experiments },
  { path: 'ip-addresses', component: IPAddresses },
  { path: 'content-reports/:reportId?', component: ContentReports },
  { path: 'app-version', component: AppVersions },
  { path: 'icons', component: Icons },
  { path: 'activity-digest', component: ActivityDigest },
  { path: 'ai-moderation-reports', component: ModerationReports },
  { path: 'influencer-referrals', component: Referrals },
  { path: 'marketing-campaigns', component: Campaigns },
  { path: 'access-log', component: AccessLog },
];
