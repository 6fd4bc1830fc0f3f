import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getSelectedTaskIdSelector } from '#client/workspace/toolbar/selector/selectionToolsSelector.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';

const Picker = lazyView(
  () => import('#client/components/emoji/popup/DesktopReactionPopupContent.tsx'),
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
