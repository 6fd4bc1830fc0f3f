import { useAppSelector } from '#client/store/storeHooks.ts';
import { getUnconstrainedPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { isFeedbackOnlyAccess, isFullAccess } from '#common/permissions/permissionUtil.ts';
import type { AuthScreenProps } from '../AuthModal.tsx';
import { Register } from './Register.tsx';

function getHeadingText(permissions: number) {
  if (isFullAccess(permissions)) return 'Sign up to edit this board';
  return isFeedbackOnlyAccess(permissions) ? 'Sign up to add feedback' : 'Sign up to Quorvine';
}

/** The sign-up screen over a published board. */
export function AppRegister(props: AuthScreenProps) {
  const permissions = useAppSelector(getUnconstrainedPermissions);
  return <Register {...props} className="AppRegister" heading={<h2>{getHeadingText(permissions)}</h2>} />;
}
