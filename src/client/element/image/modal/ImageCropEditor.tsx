import { type PointerEvent, useRef, useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { useProgressiveImageLoader } from '#client/components/images/useProgressiveImageLoader.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import { preventFling } from '#client/utils/dom/touchEventUtil.ts';
import { useEscapeLayer } from '#client/utils/keyboard/useEscapeLayer.ts';
import { toPictureUrl } from '#client/utils/storageUrls.ts';
import type { ElementImage, ImQVElement } from '#common/elements/elementModel.ts';
import { getImageEditorData, type ImageEditorData } from '#common/images/imageEdits.ts';
import { getTurnedSize } from '#common/images/imageRotation.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getImageUrls } from '#common/media/imageSizeUtils.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { useFrameWidth } from '../../drawing/drawingEditor/useFrameWidth.ts';
import { getWholeCrop } from './cropActions.ts';
import { CROP_GRIPS, type CropGrip, dragCrop, turnCrop } from './cropGeometry.ts';
import { ModalToolbar } from './ModalToolbar.tsx';
import { ModalToolbarButton } from './ModalToolbarButton.tsx';

/** Keeps the grips on the picture's sides clear of the modal's edge, in pixels. */
const ROOM_FOR_GRIPS = 32;

type ImageCropEditorProps = {
  element: ImQVElement;
  picture: ElementImage & Size;
  onSave: (crop: ImageEditorData) => void;
  onCancel: () => void;
};

export function ImageCropEditor({ element, picture, onSave, onCancel }: ImageCropEditorProps) {
  const [crop, setCrop] = useState(getImageEditorData(element) ?? getWholeCrop(picture));
  const copies = getImageUrls(picture, IMAGE_TYPES.ELEMENT);
  const { visibleSource } = useProgressiveImageLoader(picture.huge ?? copies[0] ?? '', undefined, copies);
  const drag = useRef<{ grip: CropGrip; start: Point; crop: ImageEditorData }>(null);
  const turned = getTurnedSize(picture, crop.rotate);
  const scale = useFrameWidth(turned, ROOM_FOR_GRIPS, ROOM_FOR_GRIPS) / turned.width;
  useEscapeLayer(true, onCancel);

  const toPixels = ({ width, height }: Size) => ({ width: width * scale, height: height * scale });

  const grab = (grip: CropGrip) => (event: PointerEvent) => {
    event.stopPropagation();
    event.currentTarget.setPointerCapture(event.pointerId);
    preventFling(event);
    drag.current = { grip, crop, start: getClientPoint(event) };
  };

  function handlePointerMove({ clientX, clientY }: PointerEvent) {
    if (!drag.current) return;
    const { grip, start } = drag.current;
    const shift = { x: (clientX - start.x) / scale, y: (clientY - start.y) / scale };
    setCrop(dragCrop(drag.current.crop, grip, shift, picture));
  }

  const box = { ...toPixels(crop), left: crop.x * scale, top: crop.y * scale };

  return (
    <>
      <div className="ImageCropEditor" style={toPixels(turned)}>
        <div className="picture">
          <img src={toPictureUrl(visibleSource)} alt="" style={{ ...toPixels(picture), rotate: `${crop.rotate}deg` }} />
          <div className="shade" style={box} />
        </div>
        <div
          className="crop-box"
          style={box}
          onPointerDown={grab('')}
          onPointerMove={handlePointerMove}
          onLostPointerCapture={() => {
            drag.current = null;
          }}
        >
          {CROP_GRIPS.map((grip) => (
            <div
              key={grip}
              className="grip"
              data-grip={grip}
              style={{ cursor: `${grip}-resize` }}
              onPointerDown={grab(grip)}
            />
          ))}
        </div>
      </div>
      <ModalToolbar className="ImageModalToolbarSecondaryTools image-secondary-tools" isSecondary>
        <ModalToolbarButton
          icon="modal-toolbar-rotate"
          label="Rotate"
          onClick={() => setCrop(turnCrop(crop, picture))}
        />
        <ModalToolbarButton icon="context-menu-undo" label="Reset" onClick={() => setCrop(getWholeCrop(picture))} />
        <StyledButton className="secondary" onClickFn={onCancel}>
          Cancel
        </StyledButton>
        <StyledButton className="primary" onClickFn={() => onSave(crop)}>
          Save
        </StyledButton>
      </ModalToolbar>
    </>
  );
}
