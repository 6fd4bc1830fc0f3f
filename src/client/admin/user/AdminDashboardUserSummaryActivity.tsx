import UAParser from 'ua-parser-js';
import { ACTIVITY_PAGE_SIZE } from '#common/api/adminApi.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { useAdminPages } from '../adminRequests.ts';
import { HoverReveal } from '../components/AdminDashboardHoverReveal.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { fetchActivity } from './adminUserService.ts';
import type { UserSectionProps } from './userSectionProps.ts';

function getShortUAString(userAgent: string) {
  const { browser, os } = UAParser(userAgent);
  if (/^(QuorvineApp|Postman)/.test(userAgent) || !browser.name || !os.name) return userAgent.split(' ')[0];
  return `${browser.name} ${browser.version ?? ''} | ${os.name}`;
}

export function AdminDashboardUserSummaryActivity({ user: { _id: userId } }: UserSectionProps) {
  const { items, hasMore, fetching, error, fetchMore } = useAdminPages(fetchActivity, ACTIVITY_PAGE_SIZE, userId);
  if (items.length === 0 && !fetching && !error) return <p>No activity to show</p>;

  return (
    <>
      <AdminTable
        rows={items}
        getKey={({ _id }) => _id}
        columns={{
          Time: ({ timestamp }) => <AdminDashboardTimestamp timestamp={timestamp} />,
          Type: ({ activityType }) => activityType,
          'IP Address': ({ ip }) => (!ip || ip.startsWith('::') ? '-' : ip),
          'User agent': ({ userAgent }) =>
            userAgent ? (
              <HoverReveal className="UserAgent" revealChildren={userAgent}>
                {getShortUAString(userAgent)}
              </HoverReveal>
            ) : (
              '-'
            ),
          Details: ({ details }) =>
            Object.keys(details).length > 0 && (
              <HoverReveal className="Detail" revealChildren={JSON.stringify(details, null, 2)}>
                Details
              </HoverReveal>
            ),
        }}
      />
      <RequestStatus className={items.length === 0 ? 'main-loader' : undefined} loading={fetching} error={error} />
      {hasMore && !fetching && <LinkButton onClick={fetchMore}>Load more</LinkButton>}
    </>
  );
}
