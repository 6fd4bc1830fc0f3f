import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { getShownCaption, type TextReader } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getContentField, getTitle, getUrl } from '../elements/utils/elementPropertyUtils.ts';
import { linkHasContent } from '../elements/utils/elementTrashUtils.ts';
import { LINK_DISPLAY_NAME } from './linkConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    link: unknown;
    linkType: string;
    favicon: unknown;
    provider: unknown;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.LINK_TYPE, () => ({ url: null }));

/** The title of the page. A name that somebody has given to the link is its own title. */
const getLinkTitle: TextReader = (link) => getContentField<{ title?: string }>(link, 'link')?.title;

export const registerLink = defineElementType({
  elementType: ElementType.LINK_TYPE,
  objectConstructorFn,
  displayName: LINK_DISPLAY_NAME,
  searchedTexts: [getTitle, getLinkTitle, getUrl, getShownCaption],
  isWorthRestoring: linkHasContent,
  isDeletedForGood: (link) => !linkHasContent(link),
});
