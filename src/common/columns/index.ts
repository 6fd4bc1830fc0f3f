import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { columnHasContent } from '../elements/utils/elementTrashUtils.ts';
import { COLUMN_DEFAULT_TITLE, COLUMN_DISPLAY_NAME } from './columnConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.COLUMN_TYPE, () => ({
  title: COLUMN_DEFAULT_TITLE,
}));

export const registerColumn = defineElementType({
  elementType: ElementType.COLUMN_TYPE,
  objectConstructorFn,
  displayName: COLUMN_DISPLAY_NAME,
  searchedTexts: [getTitle],
  isWorthRestoring: columnHasContent,
  isDeletedForGood: never,
});
