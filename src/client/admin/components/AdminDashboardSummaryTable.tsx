import type { ReactNode } from 'react';

/** Entries without a value are left out. */
export const AdminDashboardSummaryTable = ({ entries }: { entries: Record<string, ReactNode> }) => (
  <dl className="AdminDashboardSummaryTable">
    {Object.entries(entries)
      .filter(([, value]) => value || value === 0)
      .map(([key, value]) => (
        <div key={key} className="summary-row">
          <dt className="summary-key">{key}</dt>
          <dd className="summary-value">{value}</dd>
        </div>
      ))}
  </dl>
);
