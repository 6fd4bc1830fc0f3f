/*
 * Connects an annotation on the board to resizing and to its editor. The proportions of the
 * drawing steer the resizing, whose temporary size goes to the view and whose props go to the
 * handle. A double click starts annotation mode for this element, if it may be edited.
 */
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { ANNOTATION_MIN_WIDTH } from '#common/drawings/annotations/annotationConstants.ts';
import { getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementContainerProps } from '../../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../../resizing/ElementResizeHandle.tsx';
import { useMediaResizing } from '../../resizing/useMediaResizing.ts';
import { getDrawingAspectRatio } from '../drawingSize.ts';
import { Annotation } from './Annotation.tsx';
import { startAnnotationMode } from './annotationActions.ts';

/** An annotation has no least height: an underline is flat at any width. */
const MIN_SIZE = { width: ANNOTATION_MIN_WIDTH, height: 0 };

export function AnnotationContainer(props: ElementContainerProps) {
  const { elementId, element } = props;
  const dispatch = useAppDispatch();
  const aspectRatio = getDrawingAspectRatio(element);
  const { tempSize, handleProps } = useMediaResizing(props, { aspectRatio, minSize: MIN_SIZE });
  // The editor takes up only annotations that lie on the canvas, so one in a list does not open
  // it.
  const canEdit = props.isEditable && !props.inList && !props.isRemotelyActive;
  // An annotation without a width counts as wide enough for the handle.
  const canResize = shouldShowResizeHandle(props) && (getWidth(element) ?? Infinity) >= ANNOTATION_MIN_WIDTH;

  return (
    <Annotation {...props} tempSize={tempSize} onEdit={() => canEdit && dispatch(startAnnotationMode({ elementId }))}>
      {canResize && <ElementResizeHandle {...handleProps} />}
    </Annotation>
  );
}
