import { getEditorJsonContentLines } from '../documentEditor/richContentQueries.ts';
import type { ElementLike } from '../elements/elementModel.ts';
import { ElementType } from '../elements/elementTypes.ts';
import {
  getCaption,
  getContentField,
  getElementType,
  getFile,
  getShowCaption,
  getTextContent,
  getTitle,
  getUrl,
} from '../elements/utils/elementPropertyUtils.ts';
import { getLineLabel, getLineLabelEnabled } from '../lines/linePropertyUtils.ts';
import { getRawTextFromCellContentString } from '../table/tableCellContentStringUtils.ts';
import { getTableContent, isFormula } from '../table/tableCellDataPropertyUtils.ts';

/** Plain or rich text, or nothing. */
type TextReader = (element: ElementLike) => unknown;

const getShownCaption: TextReader = (element) => getShowCaption(element) && getCaption(element);
const getShownLabel: TextReader = (element) => getLineLabelEnabled(element) && getLineLabel(element);
const getLinkTitle: TextReader = (element) => getContentField<{ title?: string }>(element, 'link')?.title;
const getFilename: TextReader = (element) => getFile(element)?.filename;
const getCellTexts: TextReader = (element) =>
  getTableContent(element)
    ?.data.flat()
    .map(({ value }) => (isFormula(value) ? '' : getRawTextFromCellContentString(value)))
    .join('\t');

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
  [ElementType.LINE_TYPE]: [getShownLabel],
  [ElementType.SKETCH_TYPE]: [getShownCaption],
  [ElementType.COLOR_SWATCH_TYPE]: [getShownCaption],
  [ElementType.TABLE_TYPE]: [getTitle, getShownCaption, getCellTexts],
};

/** One text for each paragraph. Of a table these are the cells as typed, without formulas. */
export function getSearchableTexts(element: ElementLike): string[] {
  const type = getElementType(element);
  const readers = (type && SEARCHED_TEXTS[type]) ?? [];
  return readers.flatMap((read) => getEditorJsonContentLines(read(element)));
}
