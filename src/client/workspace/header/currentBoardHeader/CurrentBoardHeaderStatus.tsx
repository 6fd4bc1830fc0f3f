import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { isTemplateBoard } from '#common/templates/templateUtil.ts';
import { SavingFeedbackUtil } from './SavingFeedbackUtil.tsx';

const TemplateStatusUtil = lazyView(() => import('./templateStatus/TemplateStatusUtil.tsx'), 'TemplateStatusUtil');

export function CurrentBoardHeaderStatus() {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const isTemplate = useAppSelector((state) => isTemplateBoard(getCurrentBoard(state)));

  return (
    <>
      {isTemplate && <TemplateStatusUtil />}
      {canSave(permissions) && <SavingFeedbackUtil />}
    </>
  );
}
