import type { ReactNode } from 'react';
import { glyphs } from '../../components/icons/glyphs.ts';
import { Link } from '../../routing/Link.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getAdminPath } from '../adminPaths.ts';
import { ADMIN_ROUTES } from '../adminRoutes.ts';

const getRoutePath = (path: string) => (path ? getAdminPath(path.replace(/\/:.*/, '')) : ROUTE_PATHS.ADMIN);

/** Centre lines on a box of 20 px, by the class of the entry. */
const PICTOGRAMS: Partial<Record<string, string>> = {
  'nav-user': glyphs.person,
  'nav-experiments': 'M7.5 2.75h5M8.25 3v5L3.5 15.5a1.2 1.2 0 0 0 1 1.75h11a1.2 1.2 0 0 0 1-1.75L11.75 8V3M6 12.25h8',
  'nav-ip-address': `${glyphs.ring}M5 5l10 10`,
  'nav-icon-manager': glyphs.smile,
  'nav-icon-content-reports': glyphs.flag,
  'nav-icon-activity-digest': 'M2 10.25h3.5l2.75-6.5 3.5 12.5 2.75-6H18',
  'nav-icon-ai-feedback-reports': 'M10 2.75l1.9 5.35L17.25 10l-5.35 1.9L10 17.25 8.1 11.9 2.75 10 8.1 8.1z',
  'nav-icon-influencer': glyphs.personAdd,
  'nav-icon-marketing-campaigns': 'M2.75 7.75v4.5H6l8.25 4V3.75L6 7.75zM6.25 12.5v4.25M17.25 8.25v3.5',
  'nav-app-version': glyphs.download,
  'nav-access-log': glyphs.eye,
};

const NavItem = ({ path, className = '', children }: { path: string; className?: string; children: ReactNode }) => (
  <Link className={`nav-item ${className}`} activeClassName="active" exact={!path} to={getRoutePath(path)}>
    <svg viewBox="0 0 20 20" aria-hidden="true">
      <path d={PICTOGRAMS[className]} />
    </svg>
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
