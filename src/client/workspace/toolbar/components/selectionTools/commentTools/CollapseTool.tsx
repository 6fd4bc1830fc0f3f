import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { toggleCollapseSelectedCommentThreads } from '../../../../../element/comment/store/commentCollapseActions.ts';
import { getSelectedElements } from '../../../../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

export function CollapseTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isActive = useAppSelector((state) => !!getCollapsed(getSelectedElements(state).first()));
  return (
    <ToolbarTool
      className="CollapseTool"
      name={item.name}
      isActive={isActive}
      onClick={() => dispatch(toggleCollapseSelectedCommentThreads(!isActive))}
    >
      <Icon name="toolbar-collapse" />
    </ToolbarTool>
  );
}
