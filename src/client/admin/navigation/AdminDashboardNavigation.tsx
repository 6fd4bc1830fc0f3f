import type { ReactNode } from 'react';
import { Link } from '../../routing/Link.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getAdminPath } from '../adminPaths.ts';
import { ADMIN_ROUTES } from '../adminRoutes.ts';

const getRoutePath = (path: string) => (path ? getAdminPath(path.replace(/\/:.*/, '')) : ROUTE_PATHS.ADMIN);

const NavItem = ({ path, className, children }: { path: string; className?: string; children: ReactNode }) => (
  <Link className={`nav-item ${className}`} activeClassName="active" exact={!path} to={getRoutePath(path)}>
    {children}
  </Link>
);

export const AdminDashboardNavgation = () => (
  <nav className="AdminDashboardNavgation">
    {ADMIN_ROUTES.filter(({ label }) => label).map(({ path, label, navClass }) => (
      <NavItem key={path} path={path} className={navClass}>
        {label}
      </NavItem>
    ))}
  </nav>
);

/** Who has looked at whose boards is about the staff themselves, so it stands apart. */
export const AccessLogLink = () => (
  <div className="access-log-link">
    <NavItem path="access-log" className="nav-access-log">
      Access log
    </NavItem>
  </div>
);
