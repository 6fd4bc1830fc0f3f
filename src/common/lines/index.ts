import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { always, never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import {
  DEFAULT_LINE_HEIGHT,
  DEFAULT_LINE_WIDTH,
  LINE_DISPLAY_NAME,
  LINE_MARKER_STYLE,
  LINE_STYLE,
  LINE_WEIGHT,
} from './lineConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    control: unknown;
    lineLabel: unknown;
    lineLabelEnabled: boolean;
    lineStyle: string;
    lineWeight: unknown;
    startStyle: string;
    endStyle: string;
  }
}

export const objectConstructorFn = createObjectConstructor(ElementType.LINE_TYPE, () => ({
  start: { x: 0, y: DEFAULT_LINE_HEIGHT },
  end: { x: DEFAULT_LINE_WIDTH, y: 0 },
  startStyle: LINE_MARKER_STYLE.NONE,
  endStyle: LINE_MARKER_STYLE.ARROW,
  lineStyle: LINE_STYLE.SOLID,
  lineWeight: LINE_WEIGHT.M,
}));

export const registerLine = defineElementType({
  elementType: ElementType.LINE_TYPE,
  objectConstructorFn,
  displayName: LINE_DISPLAY_NAME,
  searchedTexts: [],
  isWorthRestoring: never,
  isDeletedForGood: always,
});
