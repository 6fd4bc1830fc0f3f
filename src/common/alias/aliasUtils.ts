import type { ElementContent, ElementImage, MaybeElement } from '../elements/elementModel.ts';
import {
  getColor,
  getContent,
  getContentField,
  getElementId,
  getIcon,
  getImage,
  getSecondaryColor,
  getTitle,
} from '../elements/utils/elementPropertyUtils.ts';
import type { BoardIcon } from '../icons/iconTypes.ts';

/** The content of a new alias. It records the board's look, to be shown while the board is not loaded. */
export const getAliasContentFromBoard = (board: MaybeElement): ElementContent => ({
  linkTo: getElementId(board),
  originalTitle: getTitle(board),
  originalColor: getColor(board),
  originalSecondaryColor: getSecondaryColor(board),
  originalIcon: getIcon(board),
  originalImage: getImage(board),
});

export const getOriginalAliasContent = (alias: MaybeElement) => ({
  title: getContentField<string>(alias, 'originalTitle'),
  color: getContentField<string>(alias, 'originalColor'),
  secondaryColor: getContentField<string>(alias, 'originalSecondaryColor'),
  icon: getContentField<BoardIcon>(alias, 'originalIcon'),
  image: getContentField<ElementImage>(alias, 'originalImage'),
});

/** The board content that an alias stands for: its own look, else the board's, else the recorded one. */
export function getBoardContentFromAlias(alias: MaybeElement, board: MaybeElement): ElementContent {
  const recorded = getOriginalAliasContent(alias);
  return {
    ...getContent(board),
    title: getTitle(alias) || getTitle(board) || recorded.title,
    color: getColor(alias) || getColor(board) || recorded.color,
    secondaryColor: getSecondaryColor(alias) || null,
    icon: getIcon(alias) || getIcon(board) || recorded.icon,
    image: getImage(alias) || getImage(board) || recorded.image,
  };
}
