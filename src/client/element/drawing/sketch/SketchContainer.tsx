import { navigateToElement } from '#client/routing/navigationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { SKETCH_DEFAULT_WIDTH, SKETCH_MIN_SIZE } from '#common/drawings/sketches/sketchConstants.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../../resizing/ElementResizeHandle.tsx';
import { useMediaResizing } from '../../resizing/useMediaResizing.ts';
import { getDrawingAspectRatio } from '../drawingSize.ts';
import { Sketch } from './Sketch.tsx';

export function SketchContainer(props: ElementContainerProps) {
  const { elementId, element, inTrash } = props;
  const dispatch = useAppDispatch();
  const aspectRatio = getDrawingAspectRatio(element);
  const { tempSize, handleProps } = useMediaResizing(props, { aspectRatio, minSize: SKETCH_MIN_SIZE });
  const open = () => dispatch(navigateToElement({ elementId }));
  const resetWidth = () => dispatch(updateElement({ id: elementId, changes: { width: SKETCH_DEFAULT_WIDTH } }));

  return (
    <Sketch {...props} tempSize={tempSize} onOpen={inTrash ? undefined : open}>
      {shouldShowResizeHandle(props) && <ElementResizeHandle {...handleProps} handleDoubleClick={resetWidth} />}
    </Sketch>
  );
}
