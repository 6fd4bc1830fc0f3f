import { useEffect, useRef } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { getCurrentElementFilterQuery } from '#client/element/elementFilter/elementFilterSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { markQuickNotesChecked } from '#client/user/currentUserActions.ts';
import { getCurrentUserQuickNotesRootId } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { RootListUtil } from '#client/workspace/rootList/RootListUtil.tsx';
import { quickNotesButtonTarget } from './quickNotesDrop.ts';
import { getNewQuickNotesCountSelector, getQuickNotesChildIds, getQuickNotesMatchIds } from './quickNotesSelector.ts';
import './QuickNotesUtil.scss';

const LABEL = 'Quick notes';

const QuickNotesPopupContent = lazyView(() => import('./QuickNotesPopupContent.tsx'), 'QuickNotesPopupContent');

/** While the board's filter finds quick notes, their number takes the place of the total. */
function QuickNotesCount({ count }: { count: number }) {
  const found = useAppSelector((state) => getQuickNotesMatchIds(state, getCurrentElementFilterQuery(state)).length);
  return (
    count > 0 && <span className={classNames('QuickNotesContentCount', { search: found > 0 })}>{found || count}</span>
  );
}

/** What arrives while the popup is open has been seen too, so the time of the look is that of its closing. */
function useMarkCheckedOnClose(isOpen: boolean) {
  const dispatch = useAppDispatch();
  const wasOpen = useRef(isOpen);
  useEffect(() => {
    if (wasOpen.current && !isOpen) dispatch(markQuickNotesChecked());
    wasOpen.current = isOpen;
  }, [dispatch, isOpen]);
}

export function QuickNotesUtil({ showLabel }: { showLabel?: boolean }) {
  const rootId = useAppSelector(getCurrentUserQuickNotesRootId);
  const childIds = useAppSelector(getQuickNotesChildIds);
  const hasNew = useAppSelector(getNewQuickNotesCountSelector) > 0;
  const isOpen = useAppSelector(popupOpenSelector(PopupId.QUICK_NOTES));
  useMarkCheckedOnClose(isOpen);
  if (!rootId) return null;

  return (
    <RootListUtil
      className="QuickNotesUtil"
      popupClassName={classNames('QuickNotesPopup', { empty: childIds.length === 0 })}
      label={LABEL}
      popupId={PopupId.QUICK_NOTES}
      rootId={rootId}
      count={childIds.length}
      dropTarget={quickNotesButtonTarget}
      buttonContent={
        <>
          <Icon name="nav-quick-notes" />
          {hasNew && !isOpen && <span className="QuickNotesIndicator" />}
          {showLabel && <span className="label">{LABEL}</span>}
          <QuickNotesCount count={childIds.length} />
        </>
      }
    >
      <QuickNotesPopupContent rootId={rootId} childIds={childIds} />
    </RootListUtil>
  );
}
