import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { getToolIdOfTour } from '../onboarding/onboardingSelector.ts';
import { ToolbarDismissButton } from './components/dismissButton/ToolbarDismissButton.tsx';
import { ToolbarItemsList } from './components/ToolbarItemsList.tsx';
import { TOOL_HEIGHT } from './config/toolbarToolConfigConstants.ts';
import { CREATION_TOOLS } from './config/toolDefinitions/toolbarCreationToolConfig.ts';
import { type ToolbarList, ToolbarListType, type ToolListProps } from './toolbarTypes.ts';
import { collapseToolbarList, getRowHeight } from './utils/toolbarCollapseUtils.ts';

type DesktopToolListProps = { list: ToolbarList; availableHeight: number; listProps: ToolListProps };

/** Opened by its shortcut, the picture tool comes out of "More" for its popup to stand at. */
function isOnlyPickerOpen(state: RootState) {
  const popups = activePopupSelector(state);
  return popups.size === 1 && popups.has(PopupId.IMAGE);
}

/** One list, fitted to the toolbar's height, below the way back to the creation tools. */
export function DesktopToolList({ list, availableHeight, listProps }: DesktopToolListProps) {
  const { gridSizeName } = listProps;
  const tourToolId = useAppSelector(getToolIdOfTour);
  const isPickerOpen = useAppSelector(isOnlyPickerOpen);
  const canDismiss = list.type !== ToolbarListType.CREATE_ELEMENT;
  const dismissHeight = canDismiss ? getRowHeight({ height: TOOL_HEIGHT.SQUARE }, gridSizeName) : 0;

  return (
    <div className="tool-list-container">
      <div
        className={classNames('tool-list', list.type, { SelectionToolList: list.type === ToolbarListType.SELECTED })}
      >
        {canDismiss && <ToolbarDismissButton activeToolbar={list} />}
        <ToolbarItemsList
          {...listProps}
          items={collapseToolbarList(
            list,
            availableHeight - dismissHeight,
            gridSizeName,
            isPickerOpen ? CREATION_TOOLS.TOOL_IMAGE.id : tourToolId,
          )}
        />
      </div>
    </div>
  );
}
