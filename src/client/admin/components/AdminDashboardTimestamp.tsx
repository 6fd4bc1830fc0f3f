import { formatDate } from '#common/utils/formatDate.ts';

export const AdminDashboardTimestamp = ({ timestamp }: { timestamp?: number }) =>
  timestamp ? (
    <time className="Timestamp" title={String(timestamp)}>
      {formatDate(timestamp, 'yyyy-mm-dd h:MMtt')}
    </time>
  ) : (
    '-'
  );
