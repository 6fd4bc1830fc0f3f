import { type RefObject, useEffect, useState } from 'react';
import { isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { markNotificationElementsAsSeen } from '../../notifications/notificationActions.ts';
import { getNotifications } from '../../notifications/notificationsSelector.ts';
import { selectIsAppVisible } from '../../offline/appVisibility/appVisibilitySelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { observeVisibility } from '../elementVisibility/observeVisibility.ts';
import { getIsElementOpenInModal } from '../modal/elementModalCommonSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import type { ElementActivityEntry } from './elementActivityTypes.ts';

/** How long a mark must be in view: what only scrolls by has not been seen. */
const READING_TIME = SECOND;
const ON_SCREEN = { rootSelector: '.DesktopWorkspace', rootMargin: '0px' };

/** On a board, only what has happened to its tile counts as seen: its contents are seen inside it. */
const markChangesAsSeen =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    // The words that name somebody in a document are seen inside it.
    const isClosed = isDocument(getElements(state).get(id)) && !getIsElementOpenInModal(state, { elementId: id });
    const unviewed = getNotifications(state).filter(
      ({ viewedTimestamp, type }) => !viewedTimestamp && !(isClosed && type === NotificationType.MENTION),
    );
    const getNamingIds = (kind: 'elementChanges' | 'commentChanges') =>
      unviewed.filter(({ details }) => details?.[kind]?.[id]).map(({ _id }) => _id);

    dispatch(
      markNotificationElementsAsSeen({
        views: getNamingIds('elementChanges').map((notificationId) => ({ notificationId, elementId: id })),
        commentViews: getNamingIds('commentChanges').map((notificationId) => ({ notificationId, commentId: id })),
      }),
    );
  };

/** The activity on an element or comment counts as seen once its mark has stood on the screen for a moment. */
export function useMarkAsSeenInView(
  markRef: RefObject<HTMLElement | null>,
  id: string,
  activity: ElementActivityEntry,
) {
  const dispatch = useAppDispatch();
  const isAppVisible = useAppSelector(selectIsAppVisible);
  const isOpen = useAppSelector((state) => getIsElementOpenInModal(state, { elementId: id }));
  const [isInView, setIsInView] = useState(false);

  useEffect(
    () => (markRef.current ? observeVisibility(markRef.current, ON_SCREEN, setIsInView) : undefined),
    [markRef],
  );

  // Further activity starts the time anew, and so does a document that is opened.
  useEffect(() => {
    if (!isInView || !isAppVisible) return;
    const timer = setTimeout(() => dispatch(markChangesAsSeen(id)), READING_TIME);
    return () => clearTimeout(timer);
  }, [dispatch, id, activity, isInView, isAppVisible, isOpen]);
}
