import { StaticURLField } from '#client/components/form/fields/StaticURLField.tsx';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '#client/utils/undoRedo/undoRedoConstants.ts';
import type { ElementContent, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  getIsEmbedGenerated,
  getIsPublicEditEnabled,
  getIsPublishedFeedbackEnabled,
  getIsPublishedMediaDownloadDisabled,
  getIsPublishedPasswordProtected,
} from '#common/permissions/boardSharing.ts';
import { PublishPasswordSetting } from './PublishPasswordSetting.tsx';
import { PublishSwitch } from './PublishSwitch.tsx';
import { PublishWelcomeSetting } from './PublishWelcomeSetting.tsx';
import { getIframeText, getPublicLink } from './publicLink.ts';
import { disablePublicEditing, enablePublicEditing, publishBoard } from './publishBoardActions.ts';

type ToggleProps = { board: ElementLike };
type SavingToggleProps = ToggleProps & { onSave: (changes: ElementContent) => void };

function PublishBoardCommentToggle({ board }: ToggleProps) {
  const dispatch = useAppDispatch();
  const boardId = getElementId(board) ?? '';
  const canEdit = getIsPublicEditEnabled(board);

  return (
    <PublishSwitch
      className="secondary-row"
      label="Allow comments, reactions & drawing"
      details={canEdit && 'Included in editing.'}
      active={canEdit || getIsPublishedFeedbackEnabled(board)}
      disabled={canEdit}
      onChange={(commentsEnabled) => dispatch(publishBoard({ boardId, commentsEnabled }))}
    />
  );
}

const PublishBoardDownloadFilesToggle = ({ board, onSave }: SavingToggleProps) => (
  <PublishSwitch
    className="secondary-row"
    label="Show download links on files"
    active={!getIsPublishedMediaDownloadDisabled(board)}
    onChange={(isOn) => onSave({ publishedMediaDownloadDisabled: !isOn })}
  />
);

function PublishBoardEmbedToggle({ board, permissionId, onSave }: SavingToggleProps & { permissionId: string }) {
  const isProtected = getIsPublishedPasswordProtected(board);
  const isEmbedded = getIsEmbedGenerated(board) && !isProtected;

  return (
    <PublishSwitch
      className="secondary-row embed-settings-row"
      label="Generate HTML embed code"
      details={isProtected && "Can't embed password protected boards"}
      active={isEmbedded}
      disabled={isProtected}
      onChange={(embedGenerated) => onSave({ embedGenerated })}
    >
      <StaticURLField
        url={getIframeText(getPublicLink(getElementId(board) ?? '', permissionId))}
        buttonText="Copy code"
      />
    </PublishSwitch>
  );
}

/** The switches of a board that has a link of its own. */
export function PublishSettings({ board, permissionId }: { board: ElementLike; permissionId: string }) {
  const dispatch = useAppDispatch();
  const boardId = getElementId(board) ?? '';

  // The settings make no undo step: a later undo on the board would change what is out of sight.
  const save = (changes: ElementContent) =>
    dispatch(updateElement({ id: boardId, changes, silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));

  return (
    <div className="PublishSettings">
      <PublishSwitch
        label="Allow editing"
        active={getIsPublicEditEnabled(board)}
        onChange={(isOn) => dispatch((isOn ? enablePublicEditing : disablePublicEditing)({ boardId }))}
      />
      <PublishBoardCommentToggle board={board} />
      <PublishBoardDownloadFilesToggle board={board} onSave={save} />
      <PublishWelcomeSetting board={board} onSave={save} />
      <PublishPasswordSetting
        boardId={boardId}
        permissionId={permissionId}
        isProtected={getIsPublishedPasswordProtected(board)}
      />
      <PublishBoardEmbedToggle board={board} permissionId={permissionId} onSave={save} />
    </div>
  );
}
