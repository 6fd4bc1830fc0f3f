import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { DEFAULT_CUSTOM_COLOR } from '#common/colors/colorConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { getPreferredColorDisplay } from '../selectionTools/colorDisplayTool/colorDisplayActions.ts';
import { getSuggestedColors } from '../selectionTools/colorTools/suggestedColorsSelector.ts';
import { ElementTool } from './ElementTool.tsx';

// One count for the whole window: the tool leaves the toolbar whenever something is selected.
let colorIndex = 0;

/** New swatches take the board's suggested colours in turn. */
export function ColorSwatchTool({ item, currentBoardId }: ToolViewProps) {
  const { getState } = useAppStore();

  function getDefaultContent() {
    const colors = getSuggestedColors(getState());
    const color = colors[colorIndex % colors.length] ?? DEFAULT_CUSTOM_COLOR;
    return getColorSwatchContent(color, getPreferredColorDisplay(getState()));
  }

  return (
    <ElementTool
      toolName={ElementType.COLOR_SWATCH_TYPE}
      name={item.name}
      elementType={ElementType.COLOR_SWATCH_TYPE}
      currentBoardId={currentBoardId}
      selectOnCreate={item.toolSettings?.selectOnCreate}
      getDefaultContent={getDefaultContent}
      onDragEnd={() => colorIndex++}
    />
  );
}
