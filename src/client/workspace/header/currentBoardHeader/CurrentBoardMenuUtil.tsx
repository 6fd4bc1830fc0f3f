import { Icon } from '../../../components/icons/Icon.tsx';
import { PopupPanel } from '../../../components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../../../components/popupPanel/PopupToolButton.tsx';
import { closePopup } from '../../../components/popupPanel/popupActions.ts';
import { PopupId, PopupSection } from '../../../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { Link } from '../../../routing/Link.tsx';
import { fillPath } from '../../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';

export function CurrentBoardMenuUtil() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getCurrentBoardId) ?? '';

  return (
    <div className="CurrentBoardMenuUtil CurrentBoardHeaderUtil">
      <PopupToolButton
        aria-label="Board menu"
        popupId={PopupId.CURRENT_BOARD_MENU}
        closeSection={PopupSection.HEADER}
        icon={<Icon name="menu-ellipsis" />}
      />
      <PopupPanel popupId={PopupId.CURRENT_BOARD_MENU} className="CurrentBoardMenuPopupPanel">
        <Link
          className="Button"
          to={fillPath(ROUTE_PATHS.REPORT_CONTENT, { boardId })}
          onClick={() => dispatch(closePopup(PopupId.CURRENT_BOARD_MENU))}
        >
          Report inappropriate content
        </Link>
      </PopupPanel>
    </div>
  );
}
