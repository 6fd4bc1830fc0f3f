import { useState } from 'react';
import { useAdminData } from '../adminRequests.ts';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardUserLink } from '../components/UserTag.tsx';
import { searchUsers } from '../user/adminUserService.ts';

/** The results stay while one of them after the other is opened, and while others are on their way. */
export function AdminDashboardUserSearch({ defaultQuery = '' }: { defaultQuery?: string }) {
  const [query, setQuery] = useState(defaultQuery);
  const { data, loading, error } = useAdminData(searchUsers, query);
  const [users, setUsers] = useState(data);
  if (data && data !== users) setUsers(data);

  return (
    <search className="AdminDashboardUserSearch">
      <input
        type="search"
        aria-label="Search users"
        placeholder="Name, email or id"
        value={query}
        onChange={(event) => setQuery(event.target.value)}
      />
      <RequestStatus loading={loading && !users} error={error} />
      <ul className="results">
        {users?.map((user) => (
          <li key={user._id}>
            <AdminDashboardUserLink user={user} userId={user._id} avatarSize={44} />
          </li>
        ))}
      </ul>
    </search>
  );
}
