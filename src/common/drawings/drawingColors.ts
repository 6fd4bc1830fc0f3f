import { COLORS, type ColorPresetTable } from '../colors/colorConstants.ts';
import { isColorText } from '../colors/colorConversionUtil.ts';
import { getPreset } from '../colors/colorPresetsUtil.ts';

const HEX_BY_NAME = {
  GREY: '#bbbec3',
  CYAN: '#62dbc8',
  GREEN: '#7cd651',
  BROWN: '#d58558',
  YELLOW: '#ffd14d',
  ORANGE: '#ff8d48',
  RED: '#ff5757',
  PINK: '#ff6ed4',
  PURPLE: '#ad6fff',
  BLUE: '#4ebafd',
  DEEP_BLUE: '#5882f8',
  WHITE: '#ffffff',
};

/** Drawing colours are written into stored markup, so no theme tones them. */
export const DRAWING_COLORS: ColorPresetTable = {
  NONE: COLORS.NONE,
  ...Object.fromEntries(Object.entries(HEX_BY_NAME).map(([name, hex]) => [name, { name, hex, css: hex }])),
};

export const getDrawingColor = (color: string | null | undefined) =>
  color && isColorText(color) ? color : getPreset(color, DRAWING_COLORS)?.hex;

/** The colour for markup that must show without our style sheets too. */
export const getDrawingFallbackColor = (color: string | null | undefined) => getDrawingColor(color) ?? 'currentColor';
