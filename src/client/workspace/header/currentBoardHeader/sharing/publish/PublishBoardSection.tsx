import { useState } from 'react';
import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledFieldInfoText } from '#client/components/form/fields/StyledFieldInfoText.tsx';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { navigateToBoard, navigateToUrl } from '#client/routing/navigationActions.ts';
import { buildPublishPreviewUrl } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import type { ElementLike, MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  getIsPublicEditEnabled,
  getIsPublishedFeedbackEnabled,
  getIsPublishedPasswordProtected,
  getWasPublished,
} from '#common/permissions/boardSharing.ts';
import { canEditPermissions } from '#common/permissions/permissionUtil.ts';
import { canManageCurrentBoard, getPublishingBoard } from '../boardSharingSelector.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { usePublishedPermissionId } from '../usePublishedPermissionId.ts';
import { PublishBoardViewersSection } from '../viewers/PublishBoardViewersSection.tsx';
import { PublicBoardURLField } from './PublicBoardURLField.tsx';
import { PublishSettings } from './PublishSettings.tsx';
import { PublishSwitch } from './PublishSwitch.tsx';
import { publishBoard, resetPublishedLink, unpublishBoard } from './publishBoardActions.ts';
import { ResetPermissionsLinkWarning } from './ResetPermissionsLinkWarning.tsx';
import './PublishBoardSection.scss';

type LinkProps = { boardId: string; publishingBoard: ElementLike };

function describeLink(publishingBoard: MaybeElement) {
  if (!publishingBoard) return 'Let anyone with the link look at this board and the boards in it.';
  if (getIsPublicEditEnabled(publishingBoard)) return 'Anyone with the link can sign up, edit and invite others.';
  return getIsPublishedFeedbackEnabled(publishingBoard)
    ? 'Anyone with the link can look, and sign up to comment, but not edit.'
    : 'Anyone with the link can look, but not edit.';
}

function OwnLink({ boardId, publishingBoard }: LinkProps) {
  const dispatch = useAppDispatch();
  const leaveFor = useLeaveShareModal();
  const permissionId = usePublishedPermissionId(publishingBoard);
  // Somebody else may reset the link meanwhile. The question was not about the new one.
  const [idToReset, setIdToReset] = useState<string>();

  if (permissionId && permissionId === idToReset) {
    const stopAsking = () => setIdToReset(undefined);
    const reset = () => dispatch(resetPublishedLink({ boardId, permissionId })).then(stopAsking);
    return <ResetPermissionsLinkWarning onConfirm={reset} onCancel={stopAsking} />;
  }

  return (
    <>
      <PublicBoardURLField boardId={boardId} permissionId={permissionId} />
      <div className="link-tools">
        <PublishBoardViewersSection />
        <LinkButton onClick={() => leaveFor(navigateToUrl(buildPublishPreviewUrl(boardId)))}>Preview</LinkButton>
        <LinkButton onClick={() => setIdToReset(permissionId)}>Reset link</LinkButton>
      </div>
      {permissionId && <PublishSettings board={publishingBoard} permissionId={permissionId} />}
    </>
  );
}

function LinkField({ boardId, publishingBoard }: LinkProps) {
  return <PublicBoardURLField boardId={boardId} permissionId={usePublishedPermissionId(publishingBoard)} />;
}

/** The link of a board above opens that board too, so only those who can change it get to see the link. */
function ShownLinkField(props: LinkProps) {
  const elementId = getElementId(props.publishingBoard);
  const isShown = useAppSelector((state) => canEditPermissions(getElementPermissions(state, { elementId })));
  return isShown && <LinkField {...props} />;
}

function AncestorLink(props: LinkProps) {
  const leaveFor = useLeaveShareModal();
  const ancestorId = getElementId(props.publishingBoard) ?? '';

  return (
    <>
      <ShownLinkField {...props} />
      <StyledFieldInfoText>
        A link to a board above this one opens this board too. Change this setting in:{' '}
        <LinkButton onClick={() => leaveFor(navigateToBoard({ boardId: ancestorId }))}>
          {getTitle(props.publishingBoard) || 'that board'}
        </LinkButton>
      </StyledFieldInfoText>
    </>
  );
}

const getLinkName = (publishingBoard: MaybeElement) =>
  getIsPublicEditEnabled(publishingBoard) ? 'Editable link' : 'Read-only link';

/** For those who have no say in it. */
const LinkAsItIs = (props: LinkProps) => (
  <section className="PublishBoardSection">
    <h3>{getLinkName(props.publishingBoard)}</h3>
    <div className="details">
      {describeLink(props.publishingBoard)}
      {getIsPublishedPasswordProtected(props.publishingBoard) && ' It asks for a password.'}
    </div>
    <div className="revealed">
      <ShownLinkField {...props} />
      <StyledFieldInfoText>Only the owner and people added as editors can change this.</StyledFieldInfoText>
    </div>
  </section>
);

function ManagedLink({ boardId, publishingBoard }: { boardId: string; publishingBoard?: ElementLike }) {
  const dispatch = useAppDispatch();
  const isInherited = Boolean(publishingBoard) && getElementId(publishingBoard) !== boardId;
  const Link = isInherited ? AncestorLink : OwnLink;
  const wasPublished = useAppSelector((state) => getWasPublished(getElements(state).get(boardId)));
  const [isRenewed, setIsRenewed] = useState(false);

  async function publish() {
    await dispatch(publishBoard({ boardId }));
    setIsRenewed(wasPublished);
    sendFeatureEvent('Enabled secret link', 'SECRET_LINK');
  }

  return (
    <section className="PublishBoardSection">
      <PublishSwitch
        className="main-switch"
        label={getLinkName(publishingBoard)}
        details={describeLink(publishingBoard)}
        active={Boolean(publishingBoard)}
        disabled={isInherited}
        onChange={(isOn) => (isOn ? publish() : dispatch(unpublishBoard({ boardId })))}
      >
        {isRenewed && (
          <div className="details" role="status">
            The link has a new address. The former one no longer opens this board.
          </div>
        )}
        {publishingBoard && <Link boardId={boardId} publishingBoard={publishingBoard} />}
      </PublishSwitch>
      {!publishingBoard && wasPublished && <PublishBoardViewersSection />}
    </section>
  );
}

export function PublishBoardSection({ boardId }: { boardId: string }) {
  const canManage = useAppSelector(canManageCurrentBoard);
  const publishingBoard = useAppSelector(getPublishingBoard);
  if (canManage) return <ManagedLink boardId={boardId} publishingBoard={publishingBoard} />;
  return publishingBoard && <LinkAsItIs boardId={boardId} publishingBoard={publishingBoard} />;
}
