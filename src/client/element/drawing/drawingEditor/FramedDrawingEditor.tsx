import { type ReactNode, useEffect, useEffectEvent, useMemo } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { DOM_POINTER_TYPES } from '#client/utils/domConstants.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { DrawingEditorCanvas } from './canvas/DrawingEditorCanvas.tsx';
import { saveFramedDrawing } from './saveFramedDrawing.ts';
import { DrawingEditorToolbar } from './toolbar/DrawingEditorToolbar.tsx';
import { useDrawingEditor } from './useDrawingEditor.ts';
import './FramedDrawingEditor.scss';

type FramedDrawingEditorProps = {
  elementId: string;
  element: MaybeElement;
  /** The size of the frame, in the drawing's units. */
  frame: Size;
  /** The part of the frame that is shown, where that is not all of it. */
  crop?: Point & Size;
  /** The width of the shown part on the screen. */
  widthPx: number;
  onClose: () => void;
  /** What lies under the strokes. */
  ground?: ReactNode;
  /** What stands between the drawing and the toolbar. */
  children?: ReactNode;
};

/** The hand that holds a pen also lands beside the paper, where a tap would close the editor. */
function useVeilGuard(isPenMode: () => boolean) {
  const getIsPalm = useEffectEvent(
    ({ pointerType }: PointerEvent) => pointerType === DOM_POINTER_TYPES.TOUCH && isPenMode(),
  );

  useEffect(() => {
    let isPalm = false;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener('pointerdown', (event) => (isPalm = getIsPalm(event)), options);
    document.addEventListener('click', (event) => isPalm && event.stopPropagation(), options);
    return () => listening.abort();
  }, []);
}

/** Edits the drawing of an element that has a frame of its own: a sketch, or a picture. */
export function FramedDrawingEditor(props: FramedDrawingEditorProps) {
  const { elementId, element, frame, widthPx } = props;
  const dispatch = useAppDispatch();
  const drawing = getDrawing(element);
  const viewBox = props.crop ?? { x: 0, y: 0, width: frame.width, height: frame.height };
  const canvasScale = widthPx / viewBox.width;
  const target = { elementId, frame, imageRotation: getImageRotation(element) };

  const storedPaths = useMemo(() => readPaths(drawing?.paths), [drawing]);
  const editor = useDrawingEditor({
    canvasScale,
    storedPaths,
    target,
    onSave: (paths, touchedStrokeIds) => dispatch(saveFramedDrawing(paths, target, touchedStrokeIds)),
    onClose: props.onClose,
  });
  useVeilGuard(editor.isPenMode);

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
