import {
  createInfluencerCSVData,
  getInfluencerMonthlyCounts,
  getMonthIndexes,
  type MonthlyCounts,
} from '#common/admin/adminInfluencerReferralUtils.ts';
import type { ReferralCounts } from '#common/api/adminApi.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { saveBlob } from '../../element/attachments/downloadFile.ts';
import { useAdminData } from '../adminRequests.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { RequestStatus } from '../components/AdminDashboardMessageBox.tsx';
import { AdminDashboardTimestamp } from '../components/AdminDashboardTimestamp.tsx';
import { AdminTable } from '../components/AdminTable.tsx';
import { formatDateKey } from './formatDateKey.ts';
import { getInfluencerCounts, setVisibleInfluencerCode } from './marketingService.ts';

const exportCounts = (counts: ReferralCounts[]) =>
  saveBlob(new Blob([createInfluencerCSVData(counts)], { type: 'text/csv' }), 'influencer-referrals.csv');

type ResultsProps = { influencerCounts: ReferralCounts[]; onHide: (utmCode: string) => Promise<void> };

function AdminDashboardInfluencerReferralsResults({ influencerCounts, onHide }: ResultsProps) {
  const rows = getInfluencerMonthlyCounts(influencerCounts);
  const periodColumns = getMonthIndexes(rows).map((index) => [
    `Period ${index}`,
    ({ monthlyTotals }: MonthlyCounts) => monthlyTotals[index] ?? '-',
  ]);

  return (
    <AdminTable<MonthlyCounts>
      className="influencers monthly-totals"
      rows={rows}
      getKey={({ utmCode }) => utmCode}
      columns={{
        'UTM Code': ({ utmCode }) => <span className="free-text">{utmCode}</span>,
        'Start date': ({ firstCountDateKey }) => (firstCountDateKey ? formatDateKey(firstCountDateKey) : '-'),
        'Share a board': ({ sharingRatio = 0 }) => `${Math.round(100 * sharingRatio)}%`,
        'Contacts each': ({ sharingMultiplier = 0 }) => sharingMultiplier.toFixed(1),
        ...Object.fromEntries(periodColumns),
        Action: ({ utmCode }) => <ActionButton title="Hide" action={() => onHide(utmCode)} />,
      }}
    />
  );
}

export function AdminDashboardInfluencerReferrals() {
  const { data, loading, error, reload } = useAdminData(getInfluencerCounts);
  const setVisible = (utmCode: string, visible: boolean) => setVisibleInfluencerCode({ utmCode, visible }).then(reload);

  return (
    <>
      <AdminDashboardHeader>
        <h1>Influencer referrals</h1>
        <div className="actions">
          <StyledButton onClick={reload}>Refresh</StyledButton>
          <StyledButton disabled={!data} onClick={() => data && exportCounts(data.allCounts)}>
            Export as CSV
          </StyledButton>
        </div>
      </AdminDashboardHeader>
      {loading && <p>Fetching counts...</p>}
      <RequestStatus error={error} />
      {data && (
        <>
          <p>
            Sign-ups in periods of 30 days from each code's first one. Counted{' '}
            <AdminDashboardTimestamp timestamp={data.lastUpdateTime} />.
          </p>
          <AdminDashboardInfluencerReferralsResults
            influencerCounts={data.allCounts}
            onHide={(code) => setVisible(code, false)}
          />
          {data.hiddenUtmCodes.length > 0 && <h2>Hidden codes</h2>}
          <div className="actions">
            {data.hiddenUtmCodes.map((code) => (
              <ActionButton key={code} title={`Show ${code}`} action={() => setVisible(code, true)} />
            ))}
          </div>
        </>
      )}
    </>
  );
}
