import { canSave } from '#common/permissions/permissionUtil.ts';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentBoardPermissions } from '../../../utils/permissions/permissionsSelector.ts';
import { SavingFeedbackUtil } from './SavingFeedbackUtil.tsx';

export function CurrentBoardHeaderStatus() {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  return canSave(permissions) && <SavingFeedbackUtil />;
}
