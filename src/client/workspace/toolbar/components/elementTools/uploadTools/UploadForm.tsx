import { type ComponentProps, useRef } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { FileInput } from '#client/components/tools/files/FileInput.tsx';
import { addFiles } from '#client/element/attachments/addFiles.ts';
import { openInbox } from '#client/inbox/inboxActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import './UploadForm.scss';

export type UploadFormPlace = {
  currentBoardId: string;
  /** Called once files have been chosen. */
  uploadCallbackFn: () => void;
};

type UploadFormProps = UploadFormPlace & {
  className: string;
  creationSource: ElementCreationSource;
  accept: string;
  iconName: ComponentProps<typeof Icon>['name'];
  label: string;
  tip: string;
};

/** What is chosen here lands in the board's inbox, which opens to show it. */
export function UploadForm({
  currentBoardId,
  uploadCallbackFn,
  className,
  creationSource,
  accept,
  iconName,
  label,
  tip,
}: UploadFormProps) {
  const dispatch = useAppDispatch();
  const inputRef = useRef<HTMLInputElement>(null);

  function upload(files: File[]) {
    const location = buildListLocation({ listId: currentBoardId });
    void dispatch(addFiles({ files, location, creationSource, isRevealed: true }));
    dispatch(openInbox(currentBoardId));
    uploadCallbackFn();
  }

  return (
    <div className={`UploadForm ${className}`}>
      <Icon name={iconName} />
      <FileInput id={creationSource} ref={inputRef} accept={accept} multiple uploadMultipleFiles={upload} />
      <StyledButton className="primary" onClickFn={() => inputRef.current?.click()}>
        {label}
      </StyledButton>
      <p className="tip">{tip}</p>
    </div>
  );
}
