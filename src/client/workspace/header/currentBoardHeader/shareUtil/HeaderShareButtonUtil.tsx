import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { modalOpened } from '#client/components/modal/modalActions.ts';
import { ModalName } from '#client/components/modal/modalConstants.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { useObserveWindowSize } from '#client/utils/dom/useObserveWindowSize.ts';
import { getIsPublicEditEnabled } from '#common/permissions/boardSharing.ts';
import { getPublishingBoard } from '../sharing/boardSharingSelector.ts';
import { LoadableShareModal } from '../sharing/loadableShareModal.ts';
import { canShareCurrentBoard, currentBoardEditorsAvatarInfoSelector } from './boardAvatarsSelector.ts';
import { HeaderShareAvatar } from './HeaderShareAvatar.tsx';
import { HeaderShareAvatars } from './HeaderShareAvatars.tsx';
import './HeaderShareButtonUtil.scss';

/** Below this width in pixels, the sign of a shared link takes the place of the people. */
const MIN_WIDTH_FOR_ALL = 1000;

function getLinkNotice(state: RootState) {
  const board = getPublishingBoard(state);
  return board && (getIsPublicEditEnabled(board) ? 'Editable link enabled' : 'Read-only link enabled');
}

/** Those who cannot share the board only see who does. */
export function HeaderShareButtonUtil() {
  const dispatch = useAppDispatch();
  const canShare = useAppSelector(canShareCurrentBoard);
  const linkNotice = useAppSelector(getLinkNotice);
  const isShared = useAppSelector((state) => currentBoardEditorsAvatarInfoSelector(state).length > 0);
  const [windowWidth] = useObserveWindowSize();
  const hasRoomForAll = !linkNotice || windowWidth >= MIN_WIDTH_FOR_ALL;
  if (!canShare) return <HeaderShareAvatars />;

  function openShareModal() {
    dispatch(modalOpened(ModalName.SHARE));
    sendAmplitudeEvent({ eventType: 'Clicked on share util' });
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the keyboard has the button, whose clicks arrive here
    <div
      className="HeaderShareButtonUtil CurrentBoardHeaderUtil"
      onPointerEnter={LoadableShareModal.preload}
      onClick={openShareModal}
    >
      {linkNotice && <HeaderShareAvatar icon="header-published-link" tooltipText={linkNotice} />}
      {hasRoomForAll && <HeaderShareAvatars />}
      <StyledButton className="HeaderShareButton">
        {!linkNotice && !isShared && <Icon name="share" />}
        Share
      </StyledButton>
    </div>
  );
}
