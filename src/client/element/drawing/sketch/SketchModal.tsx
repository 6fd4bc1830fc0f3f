import { noop } from 'es-toolkit';
import type { CSSProperties } from 'react';
import { Caption } from '#client/components/caption/Caption.tsx';
import { ModalCloseButton } from '#client/components/modal/ModalCloseButton.tsx';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getBackground, getCaption, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { getProjectedCaptionHeight } from '../../modal/elementModalUtils.ts';
import { HeldElementNotice } from '../../modal/HeldElementNotice.tsx';
import { getColorCssValue, getCssPropertyForTextOnColor } from '../../utils/elementColorStyleUtils.ts';
import { DrawingSvg } from '../DrawingSvg.tsx';
import { FramedDrawingEditor } from '../drawingEditor/FramedDrawingEditor.tsx';
import { useFrameWidth } from '../drawingEditor/useFrameWidth.ts';
import { getDrawingFrame } from '../drawingSize.ts';
import './SketchModal.scss';

export function SketchModal(props: ElementModalViewProps) {
  const { element, elementId, gridSize, isEditable, isRemotelyActive, isPreview, close } = props;
  const frame = getDrawingFrame(element);
  const captionHeight = getShowCaption(element) ? getProjectedCaptionHeight(getCaption(element), gridSize) : 0;
  const widthPx = useFrameWidth(frame, captionHeight);
  if (!element) return null;

  const paper = getBackground(element)?.color;
  const style = {
    '--sketch-width': `${widthPx}px`,
    '--ws-element-background-primary': getColorCssValue(paper, BACKGROUND_COLORS),
    '--ws-element-primary': paper && getCssPropertyForTextOnColor(paper, true, BACKGROUND_COLORS),
  } as CSSProperties;
  const caption = <Caption {...{ element, elementId }} captionVisible={captionHeight > 0} />;

  return (
    <div className="SketchModal" style={style}>
      {isEditable && !isPreview ? (
        <FramedDrawingEditor key={elementId} {...{ element, elementId, frame, widthPx }} onClose={close ?? noop}>
          {caption}
        </FramedDrawingEditor>
      ) : (
        <>
          {isRemotelyActive && !isPreview && <HeldElementNotice elementId={elementId} name="drawing" />}
          <div
            className="read-only-frame DrawingEditorCanvasReadOnlyMode"
            style={{ aspectRatio: frame.width / frame.height }}
          >
            <DrawingSvg element={element} />
          </div>
          {caption}
          <ModalCloseButton close={close} />
        </>
      )}
    </div>
  );
}
