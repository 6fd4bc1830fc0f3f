import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import {
  getCaption,
  getContentField,
  getElementType,
  getFile,
  getShowCaption,
  getTextContent,
  getTitle,
  getUrl,
} from '#common/elements/utils/elementPropertyUtils.ts';

/** Plain or rich text, or nothing. */
type TextReader = (element: ElementLike) => unknown;

const getShownCaption: TextReader = (element) => getShowCaption(element) && getCaption(element);
const getLinkTitle: TextReader = (element) => getContentField<{ title?: string }>(element, 'link')?.title;
const getFilename: TextReader = (element) => getFile(element)?.filename;

const SEARCHED_TEXTS: Partial<Record<ElementType, readonly TextReader[]>> = {
  [ElementType.BOARD_TYPE]: [getTitle],
  [ElementType.COLUMN_TYPE]: [getTitle],
  [ElementType.TASK_LIST_TYPE]: [getTitle],
  [ElementType.CARD_TYPE]: [getTitle, getShownCaption, getTextContent],
  [ElementType.DOCUMENT_TYPE]: [getTitle, getShownCaption, getTextContent],
  [ElementType.IMAGE_TYPE]: [getShownCaption],
  [ElementType.LINK_TYPE]: [getLinkTitle, getUrl, getShownCaption],
  [ElementType.FILE_TYPE]: [getTitle, getFilename, getShownCaption],
  [ElementType.TASK_TYPE]: [getTextContent],
  [ElementType.SKETCH_TYPE]: [getShownCaption],
  [ElementType.COLOR_SWATCH_TYPE]: [getShownCaption],
  [ElementType.TABLE_TYPE]: [getTitle, getShownCaption],
};

/** A match never runs across two paragraphs. Pass a clone as it is drawn, with its original's type and content. */
export const elementContainsSearchQuery =
  ({ queryRegEx }: { queryRegEx: RegExp }) =>
  (element: ElementLike) => {
    const type = getElementType(element);
    const readers = (type && SEARCHED_TEXTS[type]) ?? [];
    return readers.some((read) => getEditorJsonContentLines(read(element)).some((line) => queryRegEx.test(line)));
  };
