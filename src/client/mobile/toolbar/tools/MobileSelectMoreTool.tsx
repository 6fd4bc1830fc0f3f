import { Icon } from '../../../components/icons/Icon.tsx';
import { getSelectedElementsCount, isSelectionAdditive } from '../../../element/selection/selectedElementsSelector.ts';
import { setSelectionAdditive } from '../../../element/selection/selectionActions.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { ToolbarTool } from '../../../workspace/toolbar/components/ToolbarTool.tsx';
import type { ToolViewProps } from '../../../workspace/toolbar/toolbarTypes.ts';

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
