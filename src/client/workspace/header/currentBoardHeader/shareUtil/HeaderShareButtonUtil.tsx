import { getIsPublicEditEnabled } from '#common/permissions/boardSharing.ts';
import { sendAmplitudeEvent } from '../../../../analytics/analyticsGateway.ts';
import { StyledButton } from '../../../../components/buttons/StyledButton.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { modalOpened } from '../../../../components/modal/modalActions.ts';
import { ModalName } from '../../../../components/modal/modalConstants.ts';
import { TooltipSource } from '../../../../components/tooltips/TooltipSource.tsx';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import type { RootState } from '../../../../store/storeTypes.ts';
import { getPublishingBoard } from '../sharing/boardSharingSelector.ts';
import { LoadableShareModal } from '../sharing/loadableShareModal.ts';
import { canShareCurrentBoard } from './boardAvatarsSelector.ts';
import { HeaderShareAvatars } from './HeaderShareAvatars.tsx';
import './HeaderShareButtonUtil.scss';

function getLinkNotice(state: RootState) {
  const board = getPublishingBoard(state);
  return board && (getIsPublicEditEnabled(board) ? 'Editable link enabled' : 'Read-only link enabled');
}

/** Those who cannot share the board only see who does. */
export function HeaderShareButtonUtil() {
  const dispatch = useAppDispatch();
  const canShare = useAppSelector(canShareCurrentBoard);
  const linkNotice = useAppSelector(getLinkNotice);
  if (!canShare) return <HeaderShareAvatars />;

  function openShareModal() {
    dispatch(modalOpened(ModalName.SHARE));
    sendAmplitudeEvent({ eventType: 'Clicked on share util' });
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the keyboard has the button, whose clicks arrive here
    <div className="HeaderShareButtonUtil" onPointerEnter={LoadableShareModal.preload} onClick={openShareModal}>
      {linkNotice && (
        <TooltipSource enabled tooltipText={linkNotice} distance={10} delay={200} triggerOnMouseEnter>
          <div className="published-link-mark" role="img" aria-label={linkNotice}>
            <Icon name="header-published-link" />
          </div>
        </TooltipSource>
      )}
      <HeaderShareAvatars />
      <StyledButton className="HeaderShareButton">Share</StyledButton>
    </div>
  );
}
