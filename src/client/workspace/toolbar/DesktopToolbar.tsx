import { useRef } from 'react';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getGridSizeName } from '../../utils/grid/gridSizeSelector.ts';
import { blockTemplateInteractionSelector } from '../workspaceSelector.ts';
import { ToolbarMeasure } from './components/ToolbarMeasure.tsx';
import { DESKTOP_TOOLBAR_TYPE_PRIORITIES, getDesktopBaseToolListItems } from './config/desktopToolLists.ts';
import { MetaToolIds } from './config/toolbarToolConfigConstants.ts';
import { DesktopToolList } from './DesktopToolList.tsx';
import { useRestAfterDrop } from './hooks/useRestAfterDrop.ts';
import { useToolbarSelection } from './hooks/useToolbarSelection.ts';
import { useToolbarSize } from './hooks/useToolbarSize.ts';
import { useToolbarState } from './hooks/useToolbarState.ts';
import { useToolbarStoreReporting } from './hooks/useToolbarStoreReporting.ts';
import { useToolbarViewportOffset } from './hooks/useToolbarViewportOffset.ts';
import { getParentTaskList } from './selector/toolbarSelector.ts';
import { ToolbarListType, type ToolbarSelection } from './toolbarTypes.ts';
import { TrashTool } from './trash/TrashTool.tsx';
import { getSelectedElementTypes } from './utils/toolbarAvailableToolsUtils.ts';
import './DesktopToolbar.scss';

const getSources = ({ selectedElements, editorKey, currentUser }: ToolbarSelection) => ({
  toolbarTypePriorities: DESKTOP_TOOLBAR_TYPE_PRIORITIES,
  baseToolLists: getDesktopBaseToolListItems(getSelectedElementTypes(selectedElements), editorKey, currentUser),
});

export function DesktopToolbar({ currentBoardId }: { currentBoardId: string }) {
  const store = useAppStore();
  const ref = useRef<HTMLElement>(null);
  const isBlocked = useAppSelector(blockTemplateInteractionSelector);
  const size = useToolbarSize(useAppSelector(getGridSizeName));
  const viewportOffset = useToolbarViewportOffset();
  const selection = useToolbarSelection();
  const stack = useToolbarState({
    defaultToolbarType: ToolbarListType.CREATE_ELEMENT,
    selection,
    getSources,
    getParentTaskList: (task) => getParentTaskList(store.getState(), task),
  });
  useToolbarStoreReporting(stack);
  useRestAfterDrop(ref);

  const list = stack.toolbars[stack.focusIndex];
  const gridSizeName = size.adjustedGridSize.name;
  const isHidden = list?.items.some(({ id }) => id === MetaToolIds.HIDE_TOOLBAR);

  return (
    <aside
      ref={ref}
      id="toolbar"
      aria-label="Tools"
      className={classNames('Toolbar', `toolbar-size-${gridSizeName}`, { disabled: isBlocked, hidden: isHidden })}
      style={{ width: size.toolBarWidth, paddingTop: viewportOffset }}
      inert={isBlocked}
    >
      <ToolbarMeasure setAvailableHeight={size.setToolbarHeightMeasurement} />
      <div className="toolbar-window">
        {list && !isHidden && (
          <DesktopToolList
            key={list.id}
            list={list}
            availableHeight={size.availableHeight - viewportOffset}
            listProps={{ ...(list.capturedState ?? selection), currentBoardId, gridSizeName }}
          />
        )}
      </div>
      {canWrite(selection.permissions) && <TrashTool currentBoardId={currentBoardId} />}
    </aside>
  );
}
