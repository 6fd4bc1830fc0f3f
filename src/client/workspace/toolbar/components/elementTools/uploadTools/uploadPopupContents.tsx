import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { UploadForm, type UploadFormPlace } from './UploadForm.tsx';

export const FileUploadPopupContents = (props: UploadFormPlace) => (
  <UploadForm
    {...props}
    className="FileUploadPopup"
    creationSource={ElementCreationSource.FILE_UPLOAD_POPUP}
    accept=""
    iconName="file-form-upload"
    label="Upload a file or image"
    tip="Tip: the easiest way to upload a file is to drag it straight into a board."
  />
);

export const ImagePopupUploadForm = (props: UploadFormPlace) => (
  <UploadForm
    {...props}
    className="ImagePopupUploadForm"
    creationSource={ElementCreationSource.IMAGE_UPLOAD_POPUP}
    accept="image/*"
    iconName="image-form-upload"
    label="Upload an image"
    tip="Tip: the easiest way to upload an image is to drag it straight into a board."
  />
);
