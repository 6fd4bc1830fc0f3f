import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';

export const AdminDashboardUsersIndex = () => (
  <>
    <AdminDashboardHeader>
      <h1>Users</h1>
    </AdminDashboardHeader>
    <p>Search for a user by name, email address or id, or choose one of the newest.</p>
  </>
);
