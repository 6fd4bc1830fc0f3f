import { lazyView } from '../routing/lazyView.tsx';
import type { RouteRecord } from '../routing/matchRoutes.ts';
import { AdminDashboardUsersIndex } from './search/AdminDashboardUsersIndex.tsx';

const UserSummary = lazyView(
  async () => (await import('./user/AdminDashboardUserSummary.tsx')).AdminDashboardUserSummary,
);
const ElementPage = lazyView(async () => (await import('./element/AdminDashboardElement.tsx')).AdminDashboardElement);
const Experiments = lazyView(
  async () => (await import('./experiments/AdminDashboardExperiments.tsx')).AdminDashboardExperiments,
);
const IPAddresses = lazyView(
  async () => (await import('./ipAddresses/AdminDashboardIPAddresses.tsx')).AdminDashboardIPAddresses,
);
const ContentReports = lazyView(
  async () => (await import('./contentReports/AdminDashboardContentReports.tsx')).AdminDashboardContentReports,
);
const AppVersions = lazyView(
  async () => (await import('./appVersions/AdminDashboardAppVersions.tsx')).AdminDashboardAppVersions,
);

/** Below the console's own path. The frame matches them, so that the table stays out of the first bundle. */
export const ADMIN_ROUTES: readonly RouteRecord[] = [
  { path: '', component: AdminDashboardUsersIndex, hasUserSearch: true },
  { path: 'users/:userId', component: UserSummary, hasUserSearch: true },
  { path: 'elements/:elementId', component: ElementPage },
  { path: 'experiments', component: Experiments },
  { path: 'ip-addresses', component: IPAddresses },
  { path: 'content-reports/:reportId?', component: ContentReports },
  { path: 'app-version', component: AppVersions },
];
