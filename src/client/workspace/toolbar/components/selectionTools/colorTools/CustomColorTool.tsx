import { useRef } from 'react';
import type { CustomColorInputHandle } from '#client/components/colors/CustomColorInput.tsx';
import { ElementColorPicker } from '#client/components/colors/ElementColorPicker.tsx';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';
import { ColorToolIcon } from './ColorToolIcon.tsx';
import { getColorToolSelection } from './colorToolUtils.ts';

/** The colour tool of swatches, which have no use for presets. */
export function CustomColorTool({ item, selectedElements }: ToolViewProps) {
  const pickerRef = useRef<CustomColorInputHandle>(null);
  const { selectedColor, elementType } = getColorToolSelection(selectedElements);

  return (
    <div className="CustomColorTool">
      <ToolbarTool name={item.name} onClick={() => pickerRef.current?.open()}>
        <ColorToolIcon color={selectedColor} selectedType={elementType} />
      </ToolbarTool>
      <ElementColorPicker
        ref={pickerRef}
        anchorSelector=".CustomColorTool .ColorToolIcon"
        elements={selectedElements}
      />
    </div>
  );
}
