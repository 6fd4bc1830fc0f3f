import type { ReactNode } from 'react';
import { USER_ROLES } from '#common/users/userConstants.ts';
import { RequiredUserRoleContainer } from '../auth/RequiredUserRoleContainer.tsx';
import { SignedInPage } from '../auth/SignedInPage.tsx';

const STAFF_ROLES = [USER_ROLES.ADMIN, USER_ROLES.STAFF];

/** Only hides the pages: the service checks the role at every request. */
export const AdminDashboardAuthContainer = ({ children }: { children: ReactNode }) => (
  <SignedInPage>
    <RequiredUserRoleContainer requiredRoles={STAFF_ROLES}>{children}</RequiredUserRoleContainer>
  </SignedInPage>
);
