import { type SyntheticEvent, useLayoutEffect, useState } from 'react';
import { useBackLayer } from '../../routing/useBackLayer.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { toCssPx } from '../../utils/cssUtil.ts';
import { MetaToolIds } from '../../workspace/toolbar/config/toolbarToolConfigConstants.ts';
import { useToolbarSelection } from '../../workspace/toolbar/hooks/useToolbarSelection.ts';
import { useToolbarState } from '../../workspace/toolbar/hooks/useToolbarState.ts';
import { useToolbarStoreReporting } from '../../workspace/toolbar/hooks/useToolbarStoreReporting.ts';
import { getParentTaskList } from '../../workspace/toolbar/selector/toolbarSelector.ts';
import { ToolbarListType } from '../../workspace/toolbar/toolbarTypes.ts';
import { blockTemplateInteractionSelector } from '../../workspace/workspaceSelector.ts';
import { MobileToolbarToolList } from './lists/MobileToolbarToolList.tsx';
import {
  getDefaultToolbarType,
  getMobileToolbarSources,
  getToolbarLevel,
  MOBILE_TOOLBAR_HEIGHT,
} from './mobileToolLists.ts';
import { useDefaultToolbarType } from './useDefaultToolbarType.ts';
import { useMobileToolbarPositioner } from './useMobileToolbarPositioner.ts';
import './MobileToolbar.scss';

/** Sheets and the workspace keep clear of the bar by this variable. */
function useUpdateToolbarHeight(height: number) {
  useLayoutEffect(() => document.body.style.setProperty('--modern-mobile-toolbar-height', toCssPx(height)), [height]);
}

/** A list that is put on the stack comes in from below, and one that is returned to from above. */
function useSlideClass(focusIndex: number) {
  const [last, setLast] = useState<{ focusIndex: number; className?: string }>({ focusIndex });
  if (last.focusIndex !== focusIndex)
    setLast({ focusIndex, className: focusIndex > last.focusIndex ? 'from-below' : 'from-above' });
  return last.className;
}

/** Taps on the toolbar keep the phone's keyboard up. The fields of a tool's popup or sheet may take the focus. */
function keepFocus(event: SyntheticEvent) {
  if (event.target instanceof Node && event.currentTarget.contains(event.target)) event.preventDefault();
}

export function MobileToolbar({ currentBoardId }: { currentBoardId: string }) {
  const store = useAppStore();
  const isBlocked = useAppSelector(blockTemplateInteractionSelector);
  const selection = useToolbarSelection();
  const defaultType = getDefaultToolbarType(selection.currentUser);
  const [defaultToolbarType, setDefaultToolbarType] = useDefaultToolbarType(defaultType, currentBoardId);
  const stack = useToolbarState({
    defaultToolbarType,
    selection,
    getSources: getMobileToolbarSources,
    getParentTaskList: (task) => getParentTaskList(store.getState(), task),
  });
  useToolbarStoreReporting(stack);

  const list = stack.toolbars[stack.focusIndex];
  const type = list?.type ?? ToolbarListType.MOBILE_TABS;
  useBackLayer(type === defaultToolbarType && type !== defaultType, () => setDefaultToolbarType(defaultType));
  const isHidden = Boolean(list?.items.some(({ id }) => id === MetaToolIds.HIDE_TOOLBAR));
  const positionClass = useMobileToolbarPositioner(isHidden);
  const slideClass = useSlideClass(stack.focusIndex);
  useUpdateToolbarHeight(MOBILE_TOOLBAR_HEIGHT[getToolbarLevel(type)]);

  return (
    <aside
      id="toolbar"
      aria-label="Tools"
      className={classNames('MobileToolbar', type, positionClass, { 'meta-tool-hide-toolbar': isHidden })}
      inert={isBlocked}
      data-sheet-ignore-clicks
      onMouseDown={keepFocus}
      onDoubleClick={keepFocus}
    >
      <div className="toolbar-window">
        {list && (
          <div key={list.id} className={classNames('tool-list', type, slideClass)}>
            <MobileToolbarToolList
              toolList={list}
              listProps={{ ...(list.capturedState ?? selection), currentBoardId, gridSizeName: 'large' }}
              setDefaultToolbarType={setDefaultToolbarType}
            />
          </div>
        )}
      </div>
    </aside>
  );
}
