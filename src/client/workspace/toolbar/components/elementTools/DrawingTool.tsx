import { Icon } from '#client/components/icons/Icon.tsx';
import { endAnnotationMode, startAnnotationMode } from '#client/element/drawing/annotation/annotationActions.ts';
import { getIsAnnotationModeEnabled } from '#client/element/drawing/annotation/annotationSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ToolbarTool } from '../ToolbarTool.tsx';

export function DrawingTool() {
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(getIsAnnotationModeEnabled);

  return (
    <ToolbarTool
      className="DrawingTool"
      name="Draw"
      tooltipText="Draw on the board"
      shortcut={['D']}
      isOpen={isOpen}
      onClick={() => dispatch(isOpen ? endAnnotationMode() : startAnnotationMode())}
    >
      <Icon name="toolbar-draw" />
    </ToolbarTool>
  );
}
