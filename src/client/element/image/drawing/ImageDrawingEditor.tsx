import { ElementImage } from '#client/components/images/ElementImage.tsx';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { DEFAULT_PLACEHOLDER_SIZE } from '#common/images/imageConstants.ts';
import { getImageDrawingFrame } from '#common/images/imageDrawingFrame.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { FramedDrawingEditor } from '../../drawing/drawingEditor/FramedDrawingEditor.tsx';
import { useFrameWidth } from '../../drawing/drawingEditor/useFrameWidth.ts';
import './ImageDrawing.scss';

type ImageDrawingEditorProps = { element: ImQVElement; elementId: string; onClose: () => void };

export function ImageDrawingEditor(props: ImageDrawingEditorProps) {
  const { element } = props;
  const placement = getImageDrawingFrame(element);
  const widthPx = useFrameWidth(placement?.crop ?? DEFAULT_PLACEHOLDER_SIZE);
  if (!placement) return null;

  const { rotate, frame, crop } = placement;
  const picture = <ElementImage {...{ element, widthPx }} imageType={IMAGE_TYPES.ELEMENT} forcedSize={crop} />;
  // A turned picture needs a new editor: strokes count from its corner as it was when the editor opened.
  return <FramedDrawingEditor key={rotate} {...props} {...{ frame, crop, widthPx }} ground={picture} />;
}
