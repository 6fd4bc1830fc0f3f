/*
 * Lays out the admin area, with a sidebar beside the page that the current path selects, all
 * within `AdminDashboardAuthContainer`. One match against `ADMIN_ROUTES` supplies the page, its
 * parameters and the choice whether the sidebar offers the user search.
 */
import { WorkspaceTooltipManager } from '../components/tooltips/WorkspaceTooltipManager.tsx';
import { Link } from '../routing/Link.tsx';
import { matchRoutes, type RouteViewProps } from '../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { AdminDashboardAuthContainer } from './AdminDashboardAuthContainer.tsx';
import { ADMIN_ROUTES } from './adminRoutes.ts';
import { AccessLogLink, AdminDashboardNavgation } from './navigation/AdminDashboardNavigation.tsx';
import { AdminDashboardUserSearch } from './search/AdminDashboardUserSearch.tsx';
import './AdminDashboard.scss';
import './components/adminComponents.scss';

export function AdminDashboard(props: RouteViewProps) {
  const match = matchRoutes(ADMIN_ROUTES, props.location.pathname, ROUTE_PATHS.ADMIN);
  // The last matched route decides. Without a match it is undefined, so the search is left out and
  // the text about a missing page appears.
  const route = match?.routes.at(-1);
  // Needs its capital letter, as JSX would take a lowercase name for an HTML element.
  const Page = route?.component;

  // `match` is spread after `props`, so where both have a key, the page gets the one from the
  // match.
  return (
    <AdminDashboardAuthContainer>
      <div className="AdminDashboard">
        <aside className="sidebar">
          <Link className="back" to={ROUTE_PATHS.ROOT}>
            ← Back to your boards
          </Link>
          <AdminDashboardNavgation />
          <AccessLogLink />
          {route?.hasUserSearch === true && <AdminDashboardUserSearch defaultQuery={match?.params.userId} />}
        </aside>
        <main className="content">{Page ? <Page {...props} {...match} /> : <p>There is no such page.</p>}</main>
      </div>
      <WorkspaceTooltipManager mountPointSelector="#app .AdminDashboard" />
    </AdminDashboardAuthContainer>
  );
}
