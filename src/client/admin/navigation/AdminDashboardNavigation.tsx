import { Link } from '../../routing/Link.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getAdminPath } from '../adminPaths.ts';

const ENTRIES = [
  ['Users', ROUTE_PATHS.ADMIN, 'nav-user'],
  ['Experiments', getAdminPath('experiments'), 'nav-experiments'],
  ['Blocked IP Addresses', getAdminPath('ip-addresses'), 'nav-ip-address'],
  ['Icon manager', getAdminPath('icons'), 'nav-icon-manager'],
  ['Content reports', getAdminPath('content-reports'), 'nav-icon-content-reports'],
  ['Activity digest', getAdminPath('activity-digest'), 'nav-icon-activity-digest'],
  ['AI moderation reports', getAdminPath('ai-moderation-reports'), 'nav-icon-ai-feedback-reports'],
  ['Influencer referrals', getAdminPath('influencer-referrals'), 'nav-icon-influencer'],
  ['Marketing campaigns', getAdminPath('marketing-campaigns'), 'nav-icon-marketing-campaigns'],
  ['Block app version', getAdminPath('app-version'), 'nav-app-version'],
  ['Access log', getAdminPath('access-log'), 'nav-access-log'],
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
