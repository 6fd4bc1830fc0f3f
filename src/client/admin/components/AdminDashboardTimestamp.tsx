import { formatDate } from '#common/utils/formatDate.ts';
import { HoverReveal } from './AdminDashboardHoverReveal.tsx';

export const AdminDashboardTimestamp = ({ timestamp }: { timestamp?: number }) =>
  timestamp ? (
    <HoverReveal className="Timestamp" revealChildren={timestamp}>
      <time>{formatDate(timestamp, 'yyyy-mm-dd h:MMtt')}</time>
    </HoverReveal>
  ) : (
    '-'
  );
