import { type ReactNode, useEffect, useEffectEvent } from 'react';
import type { UserRole } from '#common/users/userConstants.ts';
import { PageLoader } from '../components/loaders/PageLoader.tsx';
import { navigateToRootWorkspace } from '../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { initialiseCurrentUser } from '../user/currentUserInitialisation.ts';
import { getCurrentUserRole, isCurrentUserAvailable } from '../user/currentUserSelector.ts';

const hasOneOf = (roles: readonly UserRole[], role: UserRole | undefined) =>
  roles.length === 0 || (role !== undefined && roles.includes(role));

/** Asks the service first: the record that this device has kept may be older than the role. */
const leaveWithoutRole =
  (requiredRoles: readonly UserRole[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(initialiseCurrentUser());
    if (hasOneOf(requiredRoles, getCurrentUserRole(getState()))) return;
    console.warn(
      `AuthenticatedContainer: Attempted to access an authenticated that requires user role ${requiredRoles}`,
    );
    dispatch(navigateToRootWorkspace());
  };

type RequiredUserRoleProps = { requiredRoles?: readonly UserRole[]; children?: ReactNode };

/** Keeps a route for users with one of the roles, and sends the others home. */
export function RequiredUserRoleContainer({ requiredRoles = [], children }: RequiredUserRoleProps) {
  const dispatch = useAppDispatch();
  const isUserAvailable = useAppSelector(isCurrentUserAvailable);
  const role = useAppSelector(getCurrentUserRole);
  const lacksRole = isUserAvailable && !hasOneOf(requiredRoles, role);

  const leave = useEffectEvent(() => void dispatch(leaveWithoutRole(requiredRoles)));
  useEffect(() => {
    if (lacksRole) leave();
  }, [lacksRole]);

  return isUserAvailable && !lacksRole ? children : <PageLoader />;
}
