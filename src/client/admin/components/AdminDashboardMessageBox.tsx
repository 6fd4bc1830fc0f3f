import type { ReactNode } from 'react';
import { Spinner } from '../../components/loaders/Spinner.tsx';

type MessageBoxProps = { type?: 'info' | 'warning' | 'error'; children: ReactNode };

export const AdminDashboardMessageBox = ({ type = 'info', children }: MessageBoxProps) => (
  <div className={`AdminDashboardMessageBox ${type}`} role={type === 'error' ? 'alert' : undefined}>
    {children}
  </div>
);

/** A spinner while a request runs, its message when it has failed, else nothing. */
export function RequestStatus({
  className,
  loading,
  error,
}: {
  className?: string;
  loading?: boolean;
  error?: string;
}) {
  if (loading) return <Spinner className={className} />;
  return error ? <AdminDashboardMessageBox type="error">{error}</AdminDashboardMessageBox> : null;
}
