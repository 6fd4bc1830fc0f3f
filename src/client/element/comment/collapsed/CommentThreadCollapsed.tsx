import { useEffect, useState } from 'react';
import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { PopupTrigger } from '#client/components/popupPanel/PopupTrigger.tsx';
import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass, type PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { useClosePopupOnUnmount } from '#client/components/popupPanel/useClosePopupOnUnmount.ts';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipAlignment, TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { setTemporarilyDisableGuestRegistrationForm } from '#client/user/guestNavigationActions.ts';
import { DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import { stopEventPropagation } from '#client/utils/dom/domUtil.ts';
import { ActivityDot } from '../../activity/ActivityDot.tsx';
import { individualCommentThreadActivitySelector } from '../../activity/boardActivitySelector.ts';
import { getElementFilterData } from '../../elementFilter/elementFilterSelector.ts';
import type { ElementContainerProps } from '../../elementViewTypes.ts';
import { CommentThread } from '../CommentThread.tsx';
import { getThreadComments } from '../store/commentsSelector.ts';
import { CommentPin } from './CommentPin.tsx';
import './CommentThreadCollapsed.scss';

/** The popup follows its pin, so somebody's move of an element need not interrupt the reader. */
const staysOpen: PopupStayOpenPredicate = (_popups, { type }) => type !== DRAG_START;

function useHasUnseenComments(threadId: string) {
  const [getActivity] = useState(individualCommentThreadActivitySelector);
  return useAppSelector(
    (state) => !!getActivity(state, { commentIds: getThreadComments(state, { threadId }).map(({ _id }) => _id) }),
  );
}

/** A pin, and beside it the open thread: after a click, while it is written in, and while a filter points at it. */
export function CommentThreadCollapsed(props: ElementContainerProps & { className?: string }) {
  const { elementId, isEditing, elementEvents } = props;
  const popupId = `collapsed-comment-${elementId}`;
  const dispatch = useAppDispatch();
  const isOpened = useAppSelector(popupOpenSelector(popupId));
  const isFound = useAppSelector((state) => elementId in getElementFilterData(state));
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const hasUnseenComments = useHasUnseenComments(elementId);

  useClosePopupOnUnmount(popupId);
  useEffect(() => {
    if (isEditing) dispatch(openPopup(popupId, staysOpen));
  }, [isEditing, popupId, dispatch]);

  function close() {
    props.stopEditing();
    dispatch(closePopup(popupId));
  }

  // A reader's click only opens the thread: as an attempt to edit, it would ask a guest to sign up.
  const events = props.isEditable ? elementEvents : { ...elementEvents, onClick: stopEventPropagation };

  return (
    <>
      <CommentPin {...props} elementEvents={events}>
        <PopupTrigger
          popupId={popupId}
          className="pin-button"
          aria-label="Comment thread"
          stayActivePredicate={staysOpen}
          onToggle={setTemporarilyDisableGuestRegistrationForm}
          disableToggleClose
        >
          {() => hasUnseenComments && <ActivityDot />}
        </PopupTrigger>
      </CommentPin>
      {(isOpened || isEditing || isFound) && (
        <FloatingPanel
          className="CommentThreadCollapsedPopup light no-padding"
          selector={`.${getPopupIdTriggerClass(popupId)}`}
          position={isMobile ? TooltipPosition.BOTTOM : TooltipPosition.RIGHT}
          alignment={TooltipAlignment.START}
          distance={15}
          leftOfSelector=".BoardSearchPopup"
          pollPosition
        >
          <OutsideClickManager
            visible
            popupId={popupId}
            stayOpen={!isOpened && !isEditing}
            ignoredClicksSelector="#toolbar, .ToolbarPopup, .SheetLayer"
            closePopup={close}
          >
            <CommentThread {...props} elementEvents={events} isInPopup />
          </OutsideClickManager>
        </FloatingPanel>
      )}
    </>
  );
}
