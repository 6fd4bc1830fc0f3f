import { useState } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupToolButton } from '#client/components/popupPanel/PopupToolButton.tsx';
import { PopupVisible } from '#client/components/popupPanel/PopupVisible.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId, PopupSection } from '#client/components/popupPanel/popupConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { LoadableWorkspaceMenu } from '../../contextMenu/ContextMenuManager.tsx';

const popupId = PopupId.CURRENT_BOARD_MENU;
const GAP = 8;

export function CurrentBoardMenuUtil() {
  const dispatch = useAppDispatch();
  const [button, setButton] = useState({ left: 0, bottom: 0, width: 0 });

  return (
    <div className="CurrentBoardMenuUtil CurrentBoardHeaderUtil">
      <PopupToolButton
        aria-label="Board menu"
        aria-haspopup="menu"
        popupId={popupId}
        closeSection={PopupSection.HEADER}
        icon={<Icon name="menu-ellipsis" />}
        onToggle={(_isOpen, event) => event && setButton(event.currentTarget.getBoundingClientRect())}
      />
      <PopupVisible popupId={popupId}>
        <LoadableWorkspaceMenu
          menu={{
            kind: 'board',
            className: 'CurrentBoardMenuPopupPanel',
            position: { x: button.left, y: button.bottom + GAP },
            trigger: { popupId, width: button.width },
          }}
          onClose={() => dispatch(closePopup(popupId))}
        />
      </PopupVisible>
    </div>
  );
}
