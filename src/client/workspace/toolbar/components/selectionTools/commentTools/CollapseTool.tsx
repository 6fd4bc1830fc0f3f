import { Icon } from '#client/components/icons/Icon.tsx';
import { toggleCollapseSelectedCommentThreads } from '#client/element/comment/store/commentCollapseActions.ts';
import { getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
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
