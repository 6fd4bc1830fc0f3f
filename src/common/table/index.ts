import { sum } from 'es-toolkit';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { always, getShownCaption, never, type TextReader } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { getRawTextFromCellContentString } from './tableCellContentStringUtils.ts';
import { getTableContent, isFormula } from './tableCellDataPropertyUtils.ts';
import { TABLE_DISPLAY_NAME } from './tableConstants.ts';
import { getInitialTableColWidthsGU, getInitialTableData } from './tableInitialisationUtils.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    tableContent: unknown;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.TABLE_TYPE, () => {
  const colWidthsGU = getInitialTableColWidthsGU();
  return { tableContent: { data: getInitialTableData(), colWidthsGU }, width: sum(colWidthsGU) };
});

const getCellTexts: TextReader = (table) =>
  getTableContent(table)
    ?.data.flat()
    .map(({ value }) => (isFormula(value) ? '' : getRawTextFromCellContentString(value)))
    .join('\t');

export const registerTable = defineElementType({
  elementType: ElementType.TABLE_TYPE,
  objectConstructorFn,
  displayName: TABLE_DISPLAY_NAME,
  searchedTexts: [getTitle, getShownCaption, getCellTexts],
  isWorthRestoring: always,
  isDeletedForGood: never,
});
