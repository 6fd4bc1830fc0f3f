import { ELEMENT_DISPLAY_MODES } from '../elements/elementConstants.ts';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { type ContentTest, getShownCaption } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTextContent, getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { cardOrDocumentHasContent, documentHasTitle } from '../elements/utils/elementTrashUtils.ts';
import { DOCUMENT_DISPLAY_NAME } from './documentConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.DOCUMENT_TYPE, () => ({
  textContent: null,
  displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW,
  showMedia: false,
}));

/** Whether anything was written into the document. */
const documentHasContent: ContentTest = (document) => cardOrDocumentHasContent(document) || documentHasTitle(document);

export const registerDocument = defineElementType({
  elementType: ElementType.DOCUMENT_TYPE,
  objectConstructorFn,
  displayName: DOCUMENT_DISPLAY_NAME,
  searchedTexts: [getTitle, getShownCaption, getTextContent],
  isWorthRestoring: documentHasContent,
  isDeletedForGood: (document) => !documentHasContent(document),
});
