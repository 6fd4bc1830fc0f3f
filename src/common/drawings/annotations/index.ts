import { createObjectConstructor } from '../../elements/elementConstructor.ts';
import { never } from '../../elements/elementContentQueries.ts';
import { defineElementType } from '../../elements/elementRegistry.ts';
import { ElementType } from '../../elements/elementTypes.ts';
import { ACCESS_BITS } from '../../permissions/permissionBitsConstants.ts';
import { ANNOTATION_DISPLAY_NAME } from './annotationConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.ANNOTATION_TYPE, () => ({
  transparent: { enabled: true },
}));

export const registerAnnotation = defineElementType({
  elementType: ElementType.ANNOTATION_TYPE,
  objectConstructorFn,
  displayName: ANNOTATION_DISPLAY_NAME,
  searchedTexts: [],
  isWorthRestoring: never,
  isDeletedForGood: never,
  editPermission: ACCESS_BITS.FEEDBACK,
  savePermission: ACCESS_BITS.FEEDBACK,
});
