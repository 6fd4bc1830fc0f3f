import { useState } from 'react';
import { GRID, type GridSizeName } from '#client/utils/grid/gridConstants.ts';
import { useVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';

const TOOLBAR_WIDTHS = { large: 72, medium: 63, small: 63 };
const TRASH_TOOL_HEIGHT_GU = 5;
const MORE_TOOL_HEIGHT_GU = 4;

// Below these heights, in pixels, a toolbar takes the next smaller size before it lets tools collapse.
const MIN_LARGE_HEIGHT = 720;
const MIN_MEDIUM_HEIGHT = 600;

function getAdjustedGridSize(gridSizeName: GridSizeName, toolbarHeight: number) {
  const height = toolbarHeight || Number.POSITIVE_INFINITY;
  if (gridSizeName === 'large' && height >= MIN_LARGE_HEIGHT) return GRID.LARGE;
  const isWideEnough = gridSizeName === 'large' || gridSizeName === 'medium';
  return isWideEnough && height >= MIN_MEDIUM_HEIGHT ? GRID.MEDIUM : GRID.SMALL;
}

export function useToolbarSize(gridSizeName: GridSizeName) {
  const [toolbarHeight, setToolbarHeightMeasurement] = useState(0);
  const adjustedGridSize = getAdjustedGridSize(gridSizeName, toolbarHeight);
  const keyboardHeight = useVirtualKeyboardHeight();
  // The trash stays at the foot of the window, where the keyboard covers it.
  const otherToolsHeight = MORE_TOOL_HEIGHT_GU + (keyboardHeight > 0 ? 0 : TRASH_TOOL_HEIGHT_GU);

  return {
    toolbarHeight,
    setToolbarHeightMeasurement,
    adjustedGridSize,
    toolBarWidth: TOOLBAR_WIDTHS[adjustedGridSize.name],
    availableHeight: toolbarHeight - keyboardHeight - otherToolsHeight * adjustedGridSize.size,
  };
}
