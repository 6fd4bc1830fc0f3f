import { useEffect } from 'react';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { getPlainElementFilter } from '../../element/elementFilter/elementFilterSelector.ts';
import { scrollToFocusedElements } from '../../element/elementFilter/scrollToFocusedElements.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import { setFocusSection } from '../../focus/focusActions.ts';
import { InboxClosed } from '../../inbox/InboxClosed.tsx';
import { InboxScrollableList } from '../../inbox/InboxScrollableList.tsx';
import { getInboxElementIds, isEditingInInbox, isInInbox, isSelectedInInbox } from '../../inbox/inboxSelector.ts';
import { selectIsScreenLandscape } from '../../platform/platformSelector.ts';
import type { RootState } from '../../reducers/index.ts';
import { matchPath } from '../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { WORKSPACE_SECTIONS } from '../../workspace/workspaceConstants.ts';
import { isEditableSelector } from '../../workspace/workspaceSelector.ts';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { getIsSheetOpen } from '../structural/sheet/sheetSelectors.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import { useManageElementSelectionChanges } from './useManageElementSelectionChanges.ts';
import '../../inbox/Inbox.scss';
import './MobileInbox.scss';

const SNAP_POINTS = [0.55, 0.92];

/** An element by itself covers the inbox, and shuts it; whoever closes that element is back where they were. */
const isInboxElementSelected = (state: RootState) =>
  !matchPath(ROUTE_PATHS.ELEMENT, getLocationPathname(state)) && isSelectedInInbox(state);

/** A document is written in a sheet of its own. */
const isTypingInSheet = (state: RootState) => isEditingInInbox(state) && !getIsSheetOpen(SheetType.Document)(state);

/** Whether something in the inbox is selected or typed, or a search result or a link leads to it. */
const isInboxNeeded = (state: RootState) =>
  isInboxElementSelected(state) ||
  isTypingInSheet(state) ||
  Boolean(getPlainElementFilter(state).ids?.some((id) => isInInbox(state, id)));

/** The tab would lie over the element and its handles, but what is dragged can be dropped on it. */
const isTabInTheWay = (state: RootState) =>
  getSelectedElementIdSet(state).size > 0 && !isInboxElementSelected(state) && !isDraggingSelector(state);

/** The sheet has no backdrop: elements are dragged between it and the canvas above. */
export function MobileInbox({ currentBoardId }: { currentBoardId: string }) {
  const { dispatch, getState } = useAppStore();
  const sheet = useSheet(SheetType.Inbox);
  const { isSheetOpen, dispatchOpenSheet, dispatchCloseSheet } = sheet;
  const inboxElementIds = useAppSelector(getInboxElementIds);
  const isNeeded = useAppSelector(isInboxNeeded);
  // On a phone that lies on its side, half the height would show no more than the heading.
  const isLandscape = useAppSelector(selectIsScreenLandscape);
  const isTabHidden = useAppSelector(isTabInTheWay);
  const isEditable = useAppSelector(isEditableSelector);
  const listProps = { currentBoardId, inboxElementIds };

  function release() {
    if (isTypingInSheet(getState())) dispatch(finishCurrentEditing());
    dispatch(deselectAllElements());
  }
  useManageElementSelectionChanges(isSheetOpen, release, dispatchCloseSheet);

  useEffect(() => {
    if (isNeeded) dispatchOpenSheet();
  }, [isNeeded, dispatchOpenSheet]);

  useEffect(() => {
    dispatch(setFocusSection(isSheetOpen ? WORKSPACE_SECTIONS.INBOX : WORKSPACE_SECTIONS.CANVAS));
  }, [dispatch, isSheetOpen]);

  // The list is lower at rest than while it slides.
  const showFound = () => scrollToFocusedElements(getState(), getPlainElementFilter(getState()).ids ?? []);

  return (
    <>
      <div hidden={isTabHidden || (!isEditable && inboxElementIds.length === 0)}>
        <InboxClosed {...listProps} onOpen={isSheetOpen ? dispatchCloseSheet : dispatchOpenSheet} />
      </div>
      <HeadedSheet
        {...sheet}
        className="MobileInbox"
        snapPoints={SNAP_POINTS}
        defaultSnapPoint={SNAP_POINTS[isLandscape ? 1 : 0]}
        showToolbar
        heading="Unsorted"
        contentClassName="Inbox"
        withoutBackdrop
        onOpenTransitionEnd={showFound}
      >
        <InboxScrollableList {...listProps} />
      </HeadedSheet>
    </>
  );
}
