import { type ReactNode, useEffect } from 'react';
import type { UserRole } from '#common/users/userConstants.ts';
import { PageLoader } from '../components/loaders/PageLoader.tsx';
import { navigateToRootWorkspace } from '../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { getCurrentUserRole, isCurrentUserAvailable } from '../user/currentUserSelector.ts';

type RequiredUserRoleProps = { requiredRoles?: readonly UserRole[]; children?: ReactNode };

/** Keeps a route for users with one of the roles, and sends the others home. */
export function RequiredUserRoleContainer({ requiredRoles = [], children }: RequiredUserRoleProps) {
  const dispatch = useAppDispatch();
  const isUserAvailable = useAppSelector(isCurrentUserAvailable);
  const role = useAppSelector(getCurrentUserRole);
  const lacksRole = isUserAvailable && requiredRoles.length > 0 && !(role && requiredRoles.includes(role));
  const roleNames = requiredRoles.join();

  useEffect(() => {
    if (!lacksRole) return;
    console.warn(`AuthenticatedContainer: Attempted to access an authenticated that requires user role ${roleNames}`);
    dispatch(navigateToRootWorkspace());
  }, [dispatch, lacksRole, roleNames]);

  return isUserAvailable && !lacksRole ? children : <PageLoader />;
}
