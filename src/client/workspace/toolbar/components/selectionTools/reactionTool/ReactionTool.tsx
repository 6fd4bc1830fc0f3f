import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { PopupId } from '../../../../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../../../../routing/lazyView.tsx';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { getSelectedTaskIdSelector } from '../../../selector/selectionToolsSelector.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';

const Picker = lazyView(
  () => import('../../../../../components/emoji/popup/DesktopReactionPopupContent.tsx'),
  'DesktopReactionPopupContent',
);

export function ReactionTool({ item, selectedElements }: ToolViewProps) {
  const taskId = useAppSelector(getSelectedTaskIdSelector);
  const elementIds = taskId ? [taskId] : getElementIds(selectedElements);

  return (
    <ToolbarPopupTool toolName="Reaction" popupId={PopupId.REACTION_TOOL} name={item.name} preventFocus>
      <ToolbarPopup
        popupId={PopupId.REACTION_TOOL}
        buttonSelector=".ReactionTool .icon"
        className="ReactionPopup no-padding"
      >
        <Picker elementIds={elementIds} />
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
