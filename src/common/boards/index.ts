import { sample } from 'es-toolkit';
import { createObjectConstructor, type ObjectConstructorFn } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { boardHasContent } from '../elements/utils/elementTrashUtils.ts';
import { BOARD_DEFAULT_TITLE, BOARD_DISPLAY_NAME } from './boardConstants.ts';
import { DEFAULT_COLOR_PALETTES } from './boardDefaultColorPalettes.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    isTemplate: boolean;
    isPublicTemplate: boolean;
    isPublicTemplateChild: boolean;
    templateLink: string;
    templateExampleLink: string;
    templateCollection: unknown;
    published: boolean;
    publicEditEnabled: boolean;
    publishedFeedbackEnabled: boolean;
    publishedPasswordProtected: boolean;
    publishedMediaDownloadDisabled: boolean;
    embedGenerated: boolean;
  }
}

const constructWithoutAcl = createObjectConstructor(ElementType.BOARD_TYPE, () => ({
  title: BOARD_DEFAULT_TITLE,
  icon: null,
  color: null,
  secondaryColor: null,
  defaultColorPalette: sample(DEFAULT_COLOR_PALETTES),
}));

export const objectConstructorFn: ObjectConstructorFn = (args) => ({
  ...constructWithoutAcl(args),
  ...(args.acl && { acl: args.acl }),
});

export const registerBoard = defineElementType({
  elementType: ElementType.BOARD_TYPE,
  objectConstructorFn,
  displayName: BOARD_DISPLAY_NAME,
  searchedTexts: [getTitle],
  isWorthRestoring: boardHasContent,
  isDeletedForGood: never,
});
