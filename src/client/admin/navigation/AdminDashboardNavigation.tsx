import { Link } from '../../routing/Link.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getAdminPath } from '../adminPaths.ts';

const ENTRIES = [
  ['Users', ROUTE_PATHS.ADMIN, 'nav-user'],
  ['Experiments', getAdminPath('experiments'), 'nav-experiments'],
  ['Blocked IP Addresses', getAdminPath('ip-addresses'), 'nav-ip-address'],
  ['Content reports', getAdminPath('content-reports'), 'nav-icon-content-reports'],
  ['Block app version', getAdminPath('app-version'), 'nav-app-version'],
] as const;

export const AdminDashboardNavigation = () => (
  <nav className="AdminDashboardNavgation">
    <Link className="back" to={ROUTE_PATHS.ROOT}>
      ← Back to your boards
    </Link>
    {ENTRIES.map(([label, to, className]) => (
      <Link
        key={to}
        className={`nav-item ${className}`}
        activeClassName="active"
        exact={to === ROUTE_PATHS.ADMIN}
        to={to}
      >
        {label}
      </Link>
    ))}
  </nav>
);
