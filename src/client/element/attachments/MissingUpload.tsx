import { useRef } from 'react';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { FileInput } from '../../components/tools/files/FileInput.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { uploadOnceLoaded } from './loadForFiles.ts';
import './MissingUpload.scss';

type MissingUploadProps = { element: ImQVElement; elementId: string; isEditable?: boolean };

/** What is said of a missing upload, with the way to make up for it. */
export function MissingUploadNote({ element, elementId, isEditable }: MissingUploadProps) {
  const dispatch = useAppDispatch();
  const inputRef = useRef<HTMLInputElement>(null);

  const upload = (file: File) =>
    dispatch(
      uploadOnceLoaded(file, ({ uploadElementFile, uploadElementImage }) =>
        isImage(element)
          ? dispatch(uploadElementImage(elementId, file, { changes: { uploadFilename: file.name } }))
          : dispatch(uploadElementFile(elementId, file)),
      ),
    );

  return (
    <>
      <span>Not uploaded yet</span>
      {isEditable && (
        // biome-ignore lint/a11y: it only keeps the clicks of the button and its field from the element
        <span onClick={stopEventPropagation}>
          <LinkButton onClickFn={() => inputRef.current?.click()}>Choose a file</LinkButton>
          <FileInput id={elementId} ref={inputRef} accept={isImage(element) ? 'image/*' : ''} uploadFile={upload} />
        </span>
      )}
    </>
  );
}

export function getMissingFilename(element: MaybeElement) {
  const filename = getContentField(element, 'uploadFilename');
  return typeof filename === 'string' ? filename : '';
}

/** Stands for a file that another window is still sending, or whose window was closed before it had been sent. */
export const MissingUpload = (props: MissingUploadProps) => (
  <div className="MissingUpload">
    <Icon name="context-menu-upload" />
    <span className="filename">{getMissingFilename(props.element)}</span>
    <MissingUploadNote {...props} />
  </div>
);
