import type { CSSProperties } from 'react';
import { VALID_QUORVINE_HIGHLIGHT_COLORS, VALID_QUORVINE_TEXT_COLORS } from '#common/documentEditor/jsonContent.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { CUSTOM_TEXT_COLOR_HEX_PREFIX, toBackgroundStyle, toTextColorStyle } from './textColorConstants.ts';

const highlight = (name: string, color = '--ws-text-highlight-color'): CSSProperties => ({
  borderRadius: '0.2rem',
  background: `var(--ws-text-background-color-${name})`,
  color: `var(${color})`,
});

const PRESET_LOOKS = new Map<string, CSSProperties>([
  ...VALID_QUORVINE_TEXT_COLORS.map(
    (color) => [toTextColorStyle(color), { color: `var(--ws-text-color-${color})` }] as const,
  ),
  ...VALID_QUORVINE_HIGHLIGHT_COLORS.map((color) => {
    const isDark = color === 'darkgrey';
    const look = isDark ? highlight('dark-grey', '--ws-text-background-color-dark-grey-text') : highlight(color);
    return [toBackgroundStyle(color), look] as const;
  }),
  [STYLE_COMMANDS.HIGHLIGHT, highlight('green')],
]);

const getLook = (style: string) =>
  style.startsWith(CUSTOM_TEXT_COLOR_HEX_PREFIX) ? { color: `#${style.slice(-6)}` } : PRESET_LOOKS.get(style);

/** Draws the colour styles. Of two, the later one wins. */
export const textColorPlugin: EditorPlugin = {
  customStyleFn: (styles) => Object.assign({}, ...styles.toArray().map(getLook)),
};
