/*
 * Describes the alias to the element registry, with no texts to search and `never` as the answer
 * to both questions about deleted elements.
 */
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { ALIAS_DISPLAY_NAME } from './aliasConstants.ts';

/**
 * Merged into the shared interface, so these fields are known wherever element content is typed by
 * it.
 */
declare module '../elements/elementModel.ts' {
  interface ContentFields {
    originalTitle: string;
    originalColor: string;
    originalSecondaryColor: string;
    originalIcon: unknown;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.ALIAS_TYPE);

export const registerAlias = defineElementType({
  elementType: ElementType.ALIAS_TYPE,
  objectConstructorFn,
  displayName: ALIAS_DISPLAY_NAME,
  searchedTexts: [],
  isWorthRestoring: never,
  isDeletedForGood: never,
});
