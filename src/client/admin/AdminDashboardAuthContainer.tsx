import { type ReactNode, useEffect } from 'react';
import { USER_ROLES } from '#common/users/userConstants.ts';
import { AuthenticatedContainer } from '../auth/AuthenticatedContainer.tsx';
import { RequiredUserRoleContainer } from '../auth/RequiredUserRoleContainer.tsx';
import { useAppDispatch } from '../store/storeHooks.ts';
import { initialiseCurrentUser } from '../user/currentUserInitialisation.ts';

const STAFF_ROLES = [USER_ROLES.ADMIN, USER_ROLES.STAFF];

/** Only hides the pages: the service checks the role at every request. */
export function AdminDashboardAuthContainer({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  useEffect(() => void dispatch(initialiseCurrentUser()), [dispatch]);

  return (
    <AuthenticatedContainer>
      <RequiredUserRoleContainer requiredRoles={STAFF_ROLES}>{children}</RequiredUserRoleContainer>
    </AuthenticatedContainer>
  );
}
