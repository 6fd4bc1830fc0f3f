import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { ACCESS_BITS } from '../permissions/permissionBitsConstants.ts';
import { COMMENT_THREAD_DISPLAY_NAME } from './commentConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.COMMENT_THREAD_TYPE, ({ id }) => ({
  threadId: id,
}));

export const registerCommentThread = defineElementType({
  elementType: ElementType.COMMENT_THREAD_TYPE,
  objectConstructorFn,
  displayName: COMMENT_THREAD_DISPLAY_NAME,
  searchedTexts: [],
  isWorthRestoring: never,
  isDeletedForGood: never,
  editPermission: ACCESS_BITS.FEEDBACK,
  savePermission: ACCESS_BITS.FEEDBACK,
});
