import { canSave } from '#common/permissions/permissionUtil.ts';
import { isTemplateBoard } from '#common/templates/templateUtil.ts';
import { getCurrentBoard } from '../../../currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '../../../routing/lazyView.tsx';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentBoardPermissions } from '../../../utils/permissions/permissionsSelector.ts';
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
