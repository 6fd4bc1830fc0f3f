import { useState } from 'react';
import { ADMIN_ICONS_ROUTE, ICONS_PAGE_SIZE, type ManagedIcon } from '#common/api/adminApi.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminPages } from '../adminRequests.ts';
import { AdminField } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { IconManagerIcon } from './IconManagerIcon.tsx';
import './AdminIconManager.scss';

async function fetchIcons({ length: offset }: ManagedIcon[], search: string, fallback: boolean) {
  const params = { search, fallback, offset, limit: ICONS_PAGE_SIZE };
  return (await http<{ icons: ManagedIcon[] }>({ url: ADMIN_ICONS_ROUTE, params })).data.icons;
}

export function AdminIconManager() {
  const [search, setSearch] = useState('');
  const [fallback, setFallback] = useState(false);
  const {
    items: icons,
    hasMore,
    fetching,
    error,
    fetchMore,
  } = useAdminPages(fetchIcons, ICONS_PAGE_SIZE, search, fallback);

  return (
    <>
      <AdminDashboardHeader>
        <h1>Icon manager</h1>
        <div className="actions">
          <AdminField
            type="checkbox"
            label="Only fallback icons"
            checked={fallback}
            onChange={() => setFallback(!fallback)}
          />
          <AdminField
            type="search"
            label="Search:"
            value={search}
            onChange={(event) => setSearch(event.target.value)}
          />
        </div>
      </AdminDashboardHeader>
      <p>Fallback icons are offered for a board when nothing has been searched for, or nothing found.</p>
      {icons.map((icon) => (
        <IconManagerIcon key={icon.id} loadedIcon={icon} />
      ))}
      {icons.length === 0 && !fetching && !error && <p>No icons found</p>}
      <RequestStatus loading={fetching} error={error} />
      {hasMore && !fetching && <LinkButton onClick={fetchMore}>Load more</LinkButton>}
    </>
  );
}
