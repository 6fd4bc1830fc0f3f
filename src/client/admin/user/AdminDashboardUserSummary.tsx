import { Tab } from '../../components/tabs/Tab.tsx';
import { Tabs } from '../../components/tabs/Tabs.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { useAdminData } from '../adminRequests.ts';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { UserTag } from '../components/UserTag.tsx';
import { AdminDashboardUserSharedBoards } from './AdminDashboardUserSharedBoards.tsx';
import { AdminDashboardUserSummaryAccount } from './AdminDashboardUserSummaryAccount.tsx';
import { AdminDashboardUserSummaryActivity } from './AdminDashboardUserSummaryActivity.tsx';
import { AdminDashboardUserSummaryFeatureList } from './AdminDashboardUserSummaryFeatureList.tsx';
import { fetchAdminUser } from './adminUserService.ts';
import { AdminDashboardUserSummaryContentRemoval } from './contentTab/AdminDashboardUserSummaryContentRemoval.tsx';
import { AdminDashboardUserSummaryContentSearch } from './contentTab/AdminDashboardUserSummaryContentSearch.tsx';

const SECTIONS = [
  { id: 'account', title: 'Account', View: AdminDashboardUserSummaryAccount },
  { id: 'features', title: 'Features', View: AdminDashboardUserSummaryFeatureList },
  { id: 'content', title: 'Content', View: AdminDashboardUserSummaryContentSearch },
  { id: 'removal', title: 'Removal', View: AdminDashboardUserSummaryContentRemoval },
  { id: 'shared', title: 'Shared boards', View: AdminDashboardUserSharedBoards },
  { id: 'activity', title: 'Activity', View: AdminDashboardUserSummaryActivity },
];

const TABS = SECTIONS.map(({ id, title }) => (
  <Tab key={id} tabId={id}>
    {title}
  </Tab>
));

export function AdminDashboardUserSummary({ params: { userId = '' } }: RouteViewProps) {
  const { data: user, loading, error, reload } = useAdminData(fetchAdminUser, userId);
  if (!user) return <RequestStatus loading={loading} error={error} />;

  return (
    <>
      <AdminDashboardHeader>
        <UserTag user={user} userId={userId} avatarSize={60} />
        <code className="user-id">{userId}</code>
      </AdminDashboardHeader>
      <Tabs tabs={TABS} initialActiveTab="account">
        {(tabId) => SECTIONS.map(({ id, View }) => id === tabId && <View key={id} user={user} loadUser={reload} />)}
      </Tabs>
    </>
  );
}
