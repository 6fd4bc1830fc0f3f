import { useEffect } from 'react';
import { StyledFieldInfoText } from '#client/components/form/fields/StyledFieldInfoText.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupTrigger } from '#client/components/popupPanel/PopupTrigger.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { TooltipAlignment } from '#client/components/tooltips/tooltipConstants.ts';
import { SimpleUserAvatar } from '#client/components/userAvatar/UserAvatar.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { getGivenName } from '#common/users/utils/userPropertyUtils.ts';
import { formatVisitTime } from '../formatVisitTime.ts';
import { SharingPopup } from '../SharingPopup.tsx';
import { fetchCurrentBoardPublishedBoardViewers } from './publishedBoardViewersActions.ts';
import {
  type PublishLinkViewerEntry,
  sortedCurrentBoardPublishLinkViewersSelector,
} from './publishedBoardViewersSelector.ts';
import './PublishBoardViewersSection.scss';

const PublishBoardViewerEntry = ({ viewer, lastView }: PublishLinkViewerEntry) => (
  <div className="PublishBoardViewerEntry">
    <SimpleUserAvatar user={viewer} size={AVATAR_SIZES.REGULAR_SMALL} />
    <span className="name">{viewer ? getGivenName(viewer) : 'Guest user'}</span>
    <span className="time">{formatVisitTime(lastView)}</span>
  </div>
);

export function PublishBoardViewersSection() {
  const dispatch = useAppDispatch();
  const viewers = useAppSelector(sortedCurrentBoardPublishLinkViewersSelector);
  const isOne = viewers.length === 1;
  const count = `${viewers.length} ${isOne ? 'person' : 'people'}`;

  useEffect(() => {
    dispatch(fetchCurrentBoardPublishedBoardViewers()).catch(ignoreFetchFailure);
  }, [dispatch]);

  return (
    <StyledFieldInfoText className="PublishBoardViewersSection">
      <Icon name="graph" />
      <span>
        {viewers.length === 0 ? (
          count
        ) : (
          <PopupTrigger className="LinkButton published-board-viewer-count" popupId={PopupId.PUBLISHED_VIEWERS}>
            {() => count}
          </PopupTrigger>
        )}
        &nbsp;{isOne ? 'has' : 'have'} viewed this link
      </span>
      <SharingPopup
        popupId={PopupId.PUBLISHED_VIEWERS}
        className="PublishBoardViewersPopup"
        alignment={TooltipAlignment.START}
      >
        {viewers.map((entry) => (
          <PublishBoardViewerEntry key={entry.id} {...entry} />
        ))}
      </SharingPopup>
    </StyledFieldInfoText>
  );
}
