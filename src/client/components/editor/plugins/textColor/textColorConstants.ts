import {
  DRAFT_BACKGROUND_COLOR_PREFIX,
  DRAFT_TEXT_COLOR_PREFIX,
} from '#common/documentEditor/conversion/convertDraftMarks.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';

/** The last six characters of a style with this prefix are the colour. */
export const CUSTOM_TEXT_COLOR_HEX_PREFIX = 'TEXT_HEX';

export const toTextColorStyle = (color: string) => `${DRAFT_TEXT_COLOR_PREFIX}${color}`;

/** The stored name of the dark grey has a hyphen. */
export const toBackgroundStyle = (color: string) =>
  `${DRAFT_BACKGROUND_COLOR_PREFIX}${color === 'darkgrey' ? 'dark-grey' : color}`;

/** The one highlight that older texts have counts as well. */
export const isBackgroundStyle = (style: string) =>
  style.startsWith(DRAFT_BACKGROUND_COLOR_PREFIX) || style === STYLE_COMMANDS.HIGHLIGHT;

export const isColorOrBackgroundStyle = (style: string) =>
  style.startsWith(DRAFT_TEXT_COLOR_PREFIX) ||
  style.startsWith(CUSTOM_TEXT_COLOR_HEX_PREFIX) ||
  isBackgroundStyle(style);
