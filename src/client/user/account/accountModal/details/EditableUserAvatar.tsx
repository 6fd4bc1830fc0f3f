import { useRef, useTransition } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { isAttachmentFetched } from '#client/components/images/attachmentUtils.ts';
import { FileInput } from '#client/components/tools/files/FileInput.tsx';
import { SimpleUserAvatar } from '#client/components/userAvatar/UserAvatar.tsx';
import { useAttachment } from '#client/element/attachments/useAttachment.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser, getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { userHasImage } from '#common/users/utils/userPropertyUtils.ts';
import { changeAvatar, removeAvatar } from '../../accountActions.ts';

export function EditableUserAvatar() {
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);
  const { attachment, onAttachmentReplaced } = useAttachment(useAppSelector(getCurrentUserId));
  const inputRef = useRef<HTMLInputElement>(null);
  const [isUploading, startUpload] = useTransition();
  const hasImage = userHasImage(user);

  function remove() {
    dispatch(removeAvatar());
    onAttachmentReplaced();
  }

  return (
    <div className="EditableUserAvatar">
      <SimpleUserAvatar
        user={user}
        size={AVATAR_SIZES.LARGE}
        attachment={attachment}
        onImageLoadCb={() => isAttachmentFetched(attachment) && onAttachmentReplaced()}
      />
      <FileInput ref={inputRef} id="avatar" uploadFile={(file) => startUpload(() => dispatch(changeAvatar(file)))} />
      <StyledButton
        className="thin"
        busy={isUploading}
        disabled={isUploading}
        onClick={() => inputRef.current?.click()}
      >
        {hasImage ? 'Change picture' : 'Upload a picture'}
      </StyledButton>
      {hasImage && !isUploading && (
        <LinkButton className="secondary" onClick={remove}>
          Remove
        </LinkButton>
      )}
    </div>
  );
}
