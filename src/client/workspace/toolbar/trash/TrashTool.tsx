import { useRef } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupTrigger } from '#client/components/popupPanel/PopupTrigger.tsx';
import { PopupVisible } from '#client/components/popupPanel/PopupVisible.tsx';
import { PopupId, type PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import { useClosePopupOnUnmount } from '#client/components/popupPanel/useClosePopupOnUnmount.ts';
import { useElementDropTarget } from '#client/element/dnd/useElementDropTarget.ts';
import { withElementViews } from '#client/element/withElementViews.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { ToolbarTool } from '../components/ToolbarTool.tsx';
import { trashDropTarget } from './trashDropTarget.ts';

const LoadableTrashPopup = lazyView(() => withElementViews(import('./popup/TrashPopup.tsx')), 'TrashPopup');

/** The trash stays open on its board: things are dragged in and out. */
const staysOpenOnBoard: PopupStayOpenPredicate = (_popups, { type }) =>
  type !== LOCATION_CHANGE && type !== USER_NAVIGATE;

export function TrashTool({ currentBoardId }: { currentBoardId: string }) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const { getState } = useAppStore();
  const { isHovered } = useElementDropTarget(trashDropTarget, { currentBoardId, getState }, nodeRef);
  useClosePopupOnUnmount(PopupId.TRASH);

  return (
    <div ref={nodeRef} className="TrashTool toolbar-trash Trash">
      <PopupTrigger popupId={PopupId.TRASH} stayActivePredicate={staysOpenOnBoard} preventFocus>
        {(isOpen) => (
          <ToolbarTool
            name="Trash"
            tooltipText={isOpen ? undefined : 'Drag things here to delete them'}
            isOpen={isOpen || isHovered}
          >
            <Icon name={isHovered ? 'toolbar-trash' : 'toolbar-trash-empty'} />
          </ToolbarTool>
        )}
      </PopupTrigger>
      <PopupVisible popupId={PopupId.TRASH}>
        <LoadableTrashPopup currentBoardId={currentBoardId} />
      </PopupVisible>
    </div>
  );
}
