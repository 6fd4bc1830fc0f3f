import { Icon } from '#client/components/icons/Icon.tsx';
import { startAnnotationMode } from '#client/element/drawing/annotation/annotationActions.ts';
import { navigateToElement } from '#client/routing/navigationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

export function EditDrawingTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const element = selectedElements.first();
  const elementId = getElementId(element);

  function edit() {
    if (!elementId) return;
    if (isAnnotation(element)) dispatch(startAnnotationMode({ elementId }));
    else dispatch(navigateToElement({ elementId, params: isImage(element) ? { 'editing-drawing': true } : undefined }));
  }

  return (
    <ToolbarTool
      className="EditDrawingTool"
      name={isImage(element) && !getDrawing(element) ? 'Draw on top' : item.name}
      onClick={edit}
    >
      <Icon name="toolbar-draw" />
    </ToolbarTool>
  );
}
