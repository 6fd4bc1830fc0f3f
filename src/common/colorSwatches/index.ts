import { STORED_PIXELS_PER_GRID_UNIT } from '../elements/elementConstants.ts';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { always, getShownCaption } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import {
  COLOR_SWATCH_DEFAULT_HEIGHT_GRID,
  COLOR_SWATCH_DEFAULT_WIDTH_GRID,
  COLOR_SWATCH_DISPLAY_NAME,
} from './colorSwatchesConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    showColorValue: unknown;
    /** What was typed in the note that has become the swatch. */
    originalText: string;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.COLOR_SWATCH_TYPE, () => ({
  width: COLOR_SWATCH_DEFAULT_WIDTH_GRID,
  media: {
    height: COLOR_SWATCH_DEFAULT_HEIGHT_GRID * STORED_PIXELS_PER_GRID_UNIT,
    width: COLOR_SWATCH_DEFAULT_WIDTH_GRID * STORED_PIXELS_PER_GRID_UNIT,
  },
}));

export const registerColorSwatch = defineElementType({
  elementType: ElementType.COLOR_SWATCH_TYPE,
  objectConstructorFn,
  displayName: COLOR_SWATCH_DISPLAY_NAME,
  searchedTexts: [getShownCaption],
  isWorthRestoring: always,
  isDeletedForGood: always,
});
