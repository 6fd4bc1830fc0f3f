import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ColorToolIcon } from './ColorToolIcon.tsx';
import {
  getColorToolSelection,
  getFirstSelectedSecondaryColor,
  getSelectedElementColorStatusClass,
} from './colorToolUtils.ts';
import { DesktopColorPopup } from './popup/DesktopColorPopup.tsx';

export function DesktopColorTool({ item, selectedElements }: ToolViewProps) {
  const selection = getColorToolSelection(selectedElements);
  const isMixed = selectedElements.some((element) => getElementType(element) !== selection.elementType);

  const icon = (
    <ColorToolIcon
      color={selection.selectedColor}
      backgroundColor={selection.selectedBackgroundColor}
      secondaryColor={getFirstSelectedSecondaryColor(selectedElements)}
      selectedType={selection.elementType}
      selectedStatus={getSelectedElementColorStatusClass(selectedElements)}
      supportColorBar={selection.supportColorBar}
      supportBackgroundColor={selection.supportBackgroundColor}
    />
  );

  return (
    <ToolbarPopupTool toolName="color" popupId={item.uid} name={isMixed ? 'Color' : item.name} icon={icon}>
      <DesktopColorPopup
        popupId={item.uid}
        buttonSelector=".ColorTool .ColorToolIcon"
        selectedElements={selectedElements}
      />
    </ToolbarPopupTool>
  );
}
