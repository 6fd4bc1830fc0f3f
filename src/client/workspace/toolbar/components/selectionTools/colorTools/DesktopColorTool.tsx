import { List } from 'immutable';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getParentTaskList } from '#client/workspace/toolbar/selector/toolbarSelector.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ColorToolIcon } from './ColorToolIcon.tsx';
import {
  getColorToolSelection,
  getFirstSelectedSecondaryColor,
  getSelectedElementColorStatusClass,
} from './colorToolUtils.ts';
import { DesktopColorPopup } from './popup/DesktopColorPopup.tsx';

export function DesktopColorTool({ item, ...props }: ToolViewProps) {
  const first = props.selectedElements.first();
  // A to-do has no colour of its own. While it is edited, the tool colours its list.
  const taskList = useAppSelector((state) => (first && isTask(first) ? getParentTaskList(state, first) : undefined));
  const selectedElements = taskList ? List([taskList]) : props.selectedElements;
  const selection = getColorToolSelection(selectedElements);
  const isPopupOpen = useAppSelector(popupOpenSelector(item.uid));
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isMixed = selectedElements.some((element) => getElementType(element) !== selection.elementType);

  const icon = (
    <ColorToolIcon
      color={selection.selectedColor}
      backgroundColor={selection.selectedBackgroundColor}
      secondaryColor={getFirstSelectedSecondaryColor(selectedElements)}
      isActive={isPopupOpen}
      selectedType={selection.elementType}
      selectedStatus={getSelectedElementColorStatusClass(selectedElements)}
      supportColorBar={selection.supportColorBar}
      supportBackgroundColor={selection.supportBackgroundColor}
    />
  );

  return (
    <ToolbarPopupTool
      toolName="color"
      toolClassName={isMobile ? 'MobileColorTool' : undefined}
      popupId={item.uid}
      name={isMixed ? 'Color' : item.name}
      icon={icon}
    >
      <DesktopColorPopup
        popupId={item.uid}
        buttonSelector=".ColorTool .ColorToolIcon"
        selectedElements={selectedElements}
      />
    </ToolbarPopupTool>
  );
}
