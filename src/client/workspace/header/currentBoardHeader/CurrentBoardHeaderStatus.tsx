import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { isTemplateBoard, isTemplatePublicParentBoard } from '#common/templates/templateUtil.ts';
import { SavingFeedbackUtil } from './SavingFeedbackUtil.tsx';

const TemplateStatusUtil = lazyView(() => import('./templateStatus/TemplateStatusUtil.tsx'), 'TemplateStatusUtil');

function hasTemplateStatus(state: RootState) {
  const board = getCurrentBoard(state);
  return isTemplateBoard(board) || isTemplatePublicParentBoard(board);
}

export function CurrentBoardHeaderStatus() {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const isTemplate = useAppSelector(hasTemplateStatus);

  return (
    <>
      {isTemplate && <TemplateStatusUtil />}
      {canSave(permissions) && <SavingFeedbackUtil />}
    </>
  );
}
