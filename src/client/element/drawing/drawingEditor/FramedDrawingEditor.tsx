import { type ReactNode, useMemo } from 'react';
import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { useAppStore } from '../../../store/storeHooks.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { DrawingEditorCanvas } from './canvas/DrawingEditorCanvas.tsx';
import { DrawingEditorToolbar } from './toolbar/DrawingEditorToolbar.tsx';
import { useDrawingEditor } from './useDrawingEditor.ts';
import './FramedDrawingEditor.scss';

type FramedDrawingEditorProps = {
  elementId: string;
  element: MaybeElement;
  /** In the drawing's units. */
  frame: Size;
  /** The part of the frame that is shown, where that is not all of it. */
  crop?: Point & Size;
  /** Of that part on the screen. */
  widthPx: number;
  onClose: () => void;
  /** What lies under the strokes. */
  ground?: ReactNode;
  /** Between the drawing and the toolbar. */
  children?: ReactNode;
};

/** Edits the drawing of an element that has a frame of its own: a sketch, or a picture. */
export function FramedDrawingEditor(props: FramedDrawingEditorProps) {
  const { elementId, element, frame, widthPx } = props;
  const { dispatch, getState } = useAppStore();
  const drawing = getDrawing(element);
  const viewBox = props.crop ?? { x: 0, y: 0, width: frame.width, height: frame.height };
  const canvasScale = widthPx / viewBox.width;

  const editor = useDrawingEditor({
    canvasScale,
    storedPaths: useMemo(() => readPaths(drawing?.paths), [drawing]),
    onSave(paths, touchedStrokeIds) {
      const drawn = createDrawing(paths, frame, getDrawingFallbackColor);
      // Somebody may have turned the picture a moment ago, which is what closes this editor.
      const imageRotation = getImageRotation(getElementByIdSelector(getState(), { elementId }));
      const drawing = drawn && turnDrawing(drawn, imageRotation - getImageRotation(element));
      dispatch(updateElement({ id: elementId, changes: { drawing }, touchedStrokeIds, imageRotation }));
    },
    onClose: props.onClose,
  });

  return (
    <div className="FramedDrawingEditor">
      <div className="frame" style={{ width: widthPx, height: viewBox.height * canvasScale }}>
        {props.ground}
        <DrawingEditorCanvas editor={editor} viewBox={viewBox} />
      </div>
      {props.children}
      <DrawingEditorToolbar editor={editor} />
    </div>
  );
}
