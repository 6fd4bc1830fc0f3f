import { ELEMENT_DISPLAY_MODES } from '../elements/elementConstants.ts';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { always, getShownCaption, type TextReader } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getFile, getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { fileHasContent } from '../elements/utils/elementTrashUtils.ts';
import { FILE_DISPLAY_NAME } from './fileConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    previewReady: boolean;
    previewError: unknown;
    uploadId: string;
    uploadFilename: unknown;
    uploadSize: unknown;
    uploadedTime: unknown;
    replacingUpload: unknown;
    audioOnly: boolean;
    mediaPlayerAutoplay: boolean;
    mediaPlayerLoop: boolean;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.FILE_TYPE, () => ({
  file: null,
  previewReady: false,
  displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW,
}));

const getFilename: TextReader = (file) => getFile(file)?.filename;

export const registerFile = defineElementType({
  elementType: ElementType.FILE_TYPE,
  objectConstructorFn,
  displayName: FILE_DISPLAY_NAME,
  searchedTexts: [getTitle, getFilename, getShownCaption],
  isWorthRestoring: always,
  isDeletedForGood: (file) => !fileHasContent(file),
});
