import { useRef, useState } from 'react';
import { CustomColorInput, type CustomColorInputHandle } from '#client/components/colors/CustomColorInput.tsx';
import { ColorPopupContent } from '#client/components/colors/popup/ColorPopupContent.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { DRAWING_COLORS, getDrawingColor } from '#common/drawings/drawingColors.ts';
import type { DrawingEditor } from '../useDrawingEditor.ts';
import { ToolbarButton } from './ToolbarButton.tsx';
import { ToolbarPopup } from './ToolbarPopup.tsx';

const BUTTON_SELECTOR = '.DrawingEditorColorButton';
const PALETTE = Object.values(DRAWING_COLORS);

/** Paints over the selected strokes' own colours, or with an empty text gives those back. */
function previewOnSelection(color: string) {
  for (const path of document.querySelectorAll<SVGElement>('.DrawingPath.selected')) {
    path.style[path.classList.contains('stroke-only') ? 'stroke' : 'fill'] = color;
  }
}

export function DrawingEditorColorTool({ editor }: { editor: DrawingEditor }) {
  const { pen, openPopup, setOpenPopup } = editor;
  const chooserRef = useRef<CustomColorInputHandle>(null);
  const [triedColor, setTriedColor] = useState('');
  const color = getDrawingColor(pen.strokeColor);
  const isOpen = openPopup === 'color';
  const close = () => setOpenPopup(undefined);

  function choose(chosen: string | null) {
    editor.setStrokeColor(chosen);
    close();
  }

  function preview(tried = '') {
    setTriedColor(tried);
    previewOnSelection(tried);
  }

  return (
    <div className="DrawingEditorColorTool">
      <ToolbarButton
        className="DrawingEditorColorButton"
        label="Stroke color"
        shortcut={['C']}
        aria-expanded={isOpen}
        onClick={() => setOpenPopup(isOpen ? undefined : 'color')}
      >
        <span className="ColorToolIcon color-dot color-target" style={{ color: triedColor || color }} />
      </ToolbarButton>
      <CustomColorInput
        ref={chooserRef}
        anchorSelector={BUTTON_SELECTOR}
        initialColor={getColorDefaultHexValue(color)}
        setColor={choose}
        setTempColor={preview}
        onPreviewEnd={() => preview()}
      />
      {isOpen && (
        <ToolbarPopup
          buttonSelector={BUTTON_SELECTOR}
          className={classNames('DrawingEditorColorPopup color-popup', { sketch: editor.hasFrame })}
          onClose={close}
        >
          <ColorPopupContent
            defaultColors={PALETTE}
            selectedColor={pen.strokeColor}
            setColor={choose}
            openCustomColorPicker={() => chooserRef.current?.open()}
            closePopup={close}
          />
        </ToolbarPopup>
      )}
    </div>
  );
}
