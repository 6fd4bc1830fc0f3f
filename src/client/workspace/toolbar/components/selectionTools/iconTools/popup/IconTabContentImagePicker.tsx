import { useRef, useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { FileInput } from '#client/components/tools/files/FileInput.tsx';
import { useFileDropTarget } from '#client/components/tools/files/useFileDropTarget.ts';
import { uploadElementImage } from '#client/element/attachments/uploadActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';

export function IconTabContentImagePicker({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const inputRef = useRef<HTMLInputElement>(null);
  const [isUploading, setIsUploading] = useState(false);

  async function uploadFile(file: File) {
    setIsUploading(true);
    await dispatch(uploadElementImage(elementId, file));
    setIsUploading(false);
  }

  const { fileIsHovered, connectFileDropTarget } = useFileDropTarget({ uploadFile });

  return (
    <div className="IconTabContentImagePicker" ref={connectFileDropTarget}>
      <Button
        className={classNames('BoardImageUploadIcon', { hovered: fileIsHovered })}
        disabled={isUploading}
        onClick={() => inputRef.current?.click()}
      >
        {isUploading ? <Spinner /> : <Icon name="image-form-upload" />}
        Choose an image, or drop one here
      </Button>
      <FileInput ref={inputRef} id="board-image" uploadFile={uploadFile} />
      <div className="instructions">Tip: 160 x 160px works best.</div>
    </div>
  );
}
