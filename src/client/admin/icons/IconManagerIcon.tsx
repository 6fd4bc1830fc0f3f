import { useState } from 'react';
import { ADMIN_ICONS_ROUTE, type ManagedIcon } from '#common/api/adminApi.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { http } from '../../utils/services/http/http.ts';
import { useAdminAction } from '../adminRequests.ts';
import { AdminField } from '../components/AdminDashboardForm.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';

export function IconManagerIcon({ loadedIcon }: { loadedIcon: ManagedIcon }) {
  const [icon, setIcon] = useState(loadedIcon);
  const [edits, setEdits] = useState<{ keywords?: string; fallback?: boolean }>({});
  const { busy, error, run } = useAdminAction();
  const storedKeywords = icon.keywords.join(', ');
  const { keywords = storedKeywords, fallback = icon.fallback } = edits;

  async function save() {
    const url = `${ADMIN_ICONS_ROUTE}/${icon.id}`;
    setIcon((await http<{ icon: ManagedIcon }>({ method: 'PUT', url, data: { keywords, fallback } })).data.icon);
    setEdits({});
  }

  return (
    <form
      className="IconManagerIcon"
      aria-label={icon.id}
      onSubmit={(event) => {
        event.preventDefault();
        void run(save);
      }}
    >
      <code>{icon.id}</code>
      <img className="icon-image" src={icon.png} alt="" />
      <AdminField
        type="checkbox"
        label="Fallback"
        checked={fallback}
        disabled={busy}
        onChange={(event) => setEdits({ ...edits, fallback: event.target.checked })}
      />
      <AdminField
        label="Search terms:"
        className="search-terms-input"
        placeholder="None"
        value={keywords}
        disabled={busy}
        onChange={(event) => setEdits({ ...edits, keywords: event.target.value })}
      />
      {(keywords !== storedKeywords || fallback !== icon.fallback) && (
        <StyledButton className="primary compact" type="submit" disabled={busy}>
          Save
        </StyledButton>
      )}
      <RequestStatus error={error} />
    </form>
  );
}
