import type { ReactNode } from 'react';

export const AdminDashboardHeader = ({ children }: { children: ReactNode }) => (
  <header className="AdminDashboardHeader">{children}</header>
);
