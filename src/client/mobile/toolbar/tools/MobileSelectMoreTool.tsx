import { Icon } from '#client/components/icons/Icon.tsx';
import { getSelectedElementsCount, isSelectionAdditive } from '#client/element/selection/selectedElementsSelector.ts';
import { setSelectionAdditive } from '#client/element/selection/selectionActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ToolbarTool } from '#client/workspace/toolbar/components/ToolbarTool.tsx';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';

/** Stands for the modifier keys that a finger does not have. */
export function MobileSelectMoreTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isAdditive = useAppSelector(isSelectionAdditive);
  const count = useAppSelector(getSelectedElementsCount);

  return (
    <ToolbarTool
      name={isAdditive ? `${count} selected` : item.name}
      isActive={isAdditive}
      onClick={() => dispatch(setSelectionAdditive(!isAdditive))}
    >
      <Icon name="toolbar-select-more" />
    </ToolbarTool>
  );
}
