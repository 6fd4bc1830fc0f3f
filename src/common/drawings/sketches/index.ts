import { SKETCH_BACKGROUND_COLORS } from '../../colors/colorConstants.ts';
import { createObjectConstructor } from '../../elements/elementConstructor.ts';
import { always, getShownCaption, never } from '../../elements/elementContentQueries.ts';
import { defineElementType } from '../../elements/elementRegistry.ts';
import { ElementType } from '../../elements/elementTypes.ts';
import { SKETCH_DEFAULT_WIDTH, SKETCH_DISPLAY_NAME, SKETCH_DISPLAY_NAME_PLURAL } from './sketchConstants.ts';

declare module '../../elements/elementModel.ts' {
  interface ContentFields {
    drawing: unknown;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.SKETCH_TYPE, () => ({
  background: { color: SKETCH_BACKGROUND_COLORS.WHITE.name },
  width: SKETCH_DEFAULT_WIDTH,
}));

export const registerSketch = defineElementType({
  elementType: ElementType.SKETCH_TYPE,
  objectConstructorFn,
  displayName: SKETCH_DISPLAY_NAME,
  displayNamePlural: SKETCH_DISPLAY_NAME_PLURAL,
  searchedTexts: [getShownCaption],
  isWorthRestoring: always,
  isDeletedForGood: never,
});
