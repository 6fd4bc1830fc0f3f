import { Link } from '#client/routing/Link.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { ACCOUNT_PAGES, type AccountPage } from './accountPages.ts';

function AccountModeLink({ page: { path, name, isListed } }: { page: AccountPage }) {
  const isShown = useAppSelector((state) => Boolean(name) && (isListed?.(state) ?? true));
  if (!isShown) return null;

  return (
    <Link className="AccountModeLink" activeClassName="active" to={path}>
      {name}
    </Link>
  );
}

export const AccountModalMenu = () => (
  <nav className="account-modal-modes" aria-label="Settings">
    {ACCOUNT_PAGES.map((page) => (
      <AccountModeLink key={page.path} page={page} />
    ))}
  </nav>
);
