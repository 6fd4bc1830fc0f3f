import type { ReactNode } from 'react';
import { Spinner } from '../../components/loaders/Spinner.tsx';

type MessageBoxProps = { type?: 'info' | 'error'; children: ReactNode };

export const AdminDashboardMessageBox = ({ type = 'info', children }: MessageBoxProps) => (
  <div className={`AdminDashboardMessageBox ${type}`} role={type === 'error' ? 'alert' : undefined}>
    {children}
  </div>
);

/** A spinner while a request runs, its message when it has failed, else nothing. */
export function RequestStatus({ loading, error }: { loading?: boolean; error?: string }) {
  if (loading) return <Spinner />;
  return error ? <AdminDashboardMessageBox type="error">{error}</AdminDashboardMessageBox> : null;
}
