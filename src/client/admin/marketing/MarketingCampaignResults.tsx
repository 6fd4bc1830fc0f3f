import { countByDay, getDateKeys, getFirstCountDateKey } from '#common/admin/adminInfluencerReferralUtils.ts';
import type { CampaignSignUp, DailyCounts } from '#common/api/adminApi.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { AdminDashboardUserFetchLink } from '../components/UserTag.tsx';
import { formatDateKey } from './formatDateKey.ts';
import './MarketingCampaignResults.scss';

const CHART_DAYS = 120;
const LISTED_SIGN_UPS = 50;

function DailyChart({ counts, firstKey }: { counts: DailyCounts; firstKey: string }) {
  const days = getDateKeys(firstKey, Date.now())
    .slice(-CHART_DAYS)
    .map((key) => ({ key, count: counts[key] ?? 0 }));
  const most = Math.max(0, ...days.map(({ count }) => count));

  return (
    <figure className="DailyChart">
      <div className="bars">
        {days.map(({ key, count }) => (
          <div
            key={key}
            title={`${formatDateKey(key)}: ${count}`}
            style={{ height: `${(100 * count) / (most || 1)}%` }}
          />
        ))}
      </div>
      <figcaption>
        <span>{formatDateKey(days[0]?.key ?? firstKey)}</span>
        <span>Sign-ups by day, {most} at most</span>
        <span>Today</span>
      </figcaption>
    </figure>
  );
}

export function MarketingCampaignResults({ utmCode, signUps }: { utmCode: string; signUps: CampaignSignUp[] }) {
  const counts = countByDay(signUps);
  const firstKey = getFirstCountDateKey(counts);

  return (
    <>
      <h2>
        {utmCode}: {signUps.length} {pluralise('sign-up', signUps.length)}
      </h2>
      {firstKey && (
        <>
          <DailyChart counts={counts} firstKey={firstKey} />
          <h2>Latest sign-ups</h2>
          <AdminTable
            rows={signUps.toSorted((first, second) => second.createdAt - first.createdAt).slice(0, LISTED_SIGN_UPS)}
            getKey={({ _id }) => _id}
            columns={{
              User: ({ _id }) => <AdminDashboardUserFetchLink userId={_id} />,
              'Signed up': ({ createdAt }) => <AdminDashboardTimestamp timestamp={createdAt} />,
              Source: ({ utm }) => utm.utm_source || '(none)',
              Medium: ({ utm }) => utm.utm_medium || '(none)',
            }}
          />
        </>
      )}
    </>
  );
}
