import type { CSSProperties } from 'react';
import { BACKGROUND_COLORS, COLUMN_BACKGROUND_COLORS, type ColorPreset } from '#common/colors/colorConstants.ts';
import { TABLE_HEADER_BACKGROUND } from '#common/table/tableConstants.ts';
import type { TableCell } from '#common/table/tableTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { getBackgroundColorClasses, getColorCssValue } from '../utils/elementColorStyleUtils.ts';

/** The one cell colour that follows the theme. */
const HEADER_COLOR = {
  name: TABLE_HEADER_BACKGROUND,
  hex: TABLE_HEADER_BACKGROUND,
  css: 'var(--ws-table-header-row-background)',
};

const { NONE, STONE: _nearlyTheHeaderColor, ...PAPERS } = COLUMN_BACKGROUND_COLORS;

export const TABLE_CELL_COLORS: readonly ColorPreset[] = [NONE, HEADER_COLOR, ...Object.values(PAPERS)];

export const getCellBackgroundCss = (background?: string) =>
  background === HEADER_COLOR.name ? HEADER_COLOR.css : getColorCssValue(background, BACKGROUND_COLORS);

/** The paper of a cell, and of the editor that takes its place. */
export function getCellLook(cell: TableCell, alignment: string) {
  const backgroundColor = getCellBackgroundCss(cell.background) ?? undefined;
  const isOwnColor = backgroundColor && cell.background !== HEADER_COLOR.name;
  return {
    className: classNames(
      `align-${alignment}`.toLowerCase(),
      cell.verticalAlignment && `align-${cell.verticalAlignment}`.toLowerCase(),
      isOwnColor && getBackgroundColorClasses(cell.background),
    ),
    style: { backgroundColor } satisfies CSSProperties,
  };
}
