export type ColorPreset = {
  /** What an element stores; equal to the preset's key in its table. */
  name: string;
  /** The colour for styles. Absent, like `hex`, in the choice of no colour. */
  css?: string;
  /** The colour for computations. */
  hex?: string;
  className?: string;
};

export type ColorPresetTable = Readonly<Record<string, ColorPreset>>;

export const LIGHT_INTERFACE_COLOR = '#ebedee';
export const DARK_INTERFACE_COLOR = '#262626';

export const DEFAULT_SUGGESTED_COLORS = ['#2f63f7', '#147a70', '#f2be2c', '#e78358', '#b03a86', '#323b4a'];
export const DEFAULT_CUSTOM_COLOR = '#5882f8';
export const DEFAULT_BOARD_AND_LINE_CUSTOM_COLOR = '#3f66e0';

export const COLOR_SPACES = { HEX: 'HEX', RGB: 'RGB', HSL: 'HSL' } as const;
export type ColorSpace = keyof typeof COLOR_SPACES;

export const COLOR_DISPLAY_OPTIONS = { ...COLOR_SPACES, OFF: 'OFF' } as const;
export type ColorDisplayOption = keyof typeof COLOR_DISPLAY_OPTIONS;

/** A theme may define `--color-<family>-<name>` to tone a preset; where it does not, the value given here shows. */
function createPresets<Name extends string>(family: string, hexByName: Record<Name, string>) {
  const entries = Object.entries<string>(hexByName).map(([name, hex]) => {
    const variable = `--color-${family}-${name.toLowerCase().replaceAll('_', '-')}`;
    return [name, { name, hex, css: `var(${variable}, ${hex})` }];
  });
  return Object.fromEntries(entries) as Record<Name, { name: Name; hex: string; css: string }>;
}

/** The bright colours of strips and lines. */
export const COLORS = {
  NONE: { name: 'NONE', className: 'no-color' },
  ...createPresets('element', {
    GREY: '#767c86',
    CYAN: '#62dbc8',
    GREEN: '#7cd651',
    BROWN: '#e78358',
    YELLOW: '#ffc92d',
    ORANGE: '#ff9329',
    RED: '#ff4d4d',
    PINK: '#ff6dd4',
    PURPLE: '#af72ff',
    BLUE: '#47b9ff',
    DEEP_BLUE: '#5882f8',
  }),
} satisfies ColorPresetTable;

/** The deep forms of `COLORS`, for tiles and for grounds behind text. */
export const ICON_VIEW_COLORS = createPresets<keyof typeof COLORS>('tile', {
  NONE: '#5882f8',
  GREY: '#5f6672',
  CYAN: '#147a70',
  GREEN: '#2f7d4a',
  BROWN: '#955638',
  YELLOW: '#f2be2c',
  ORANGE: '#b85410',
  RED: '#c43644',
  PINK: '#b03a86',
  PURPLE: '#7a4bcb',
  BLUE: '#2272b0',
  DEEP_BLUE: '#3f66e0',
});

const PAPERS = createPresets('paper', {
  STONE: '#e4e6e9',
  SAND: '#f6eed6',
  PEACH: '#fbe6d6',
  ROSE: '#fae1e4',
  LILAC: '#ebe4f7',
  SKY: '#dfecf8',
  SAGE: '#e0eede',
  INK: '#323b4a',
});

export const BACKGROUND_COLORS = {
  NONE: COLORS.NONE,
  TRANSPARENT: {
    name: 'TRANSPARENT',
    css: 'var(--color-paper-transparent, transparent)',
    // On a plain board the interface shows through.
    hex: LIGHT_INTERFACE_COLOR,
    className: 'transparent',
  },
  ...PAPERS,
} satisfies ColorPresetTable;

export const COLUMN_BACKGROUND_COLORS = { NONE: COLORS.NONE, ...PAPERS } satisfies ColorPresetTable;

export const SKETCH_BACKGROUND_COLORS = {
  ...createPresets('paper', { WHITE: '#ffffff' }),
  SAND: PAPERS.SAND,
  STONE: PAPERS.STONE,
  INK: PAPERS.INK,
} satisfies ColorPresetTable;

/** The board backgrounds follow the theme; `hex` is the light form. */
export const BOARD_BACKGROUND_COLORS = createPresets('canvas', {
  GREY: LIGHT_INTERFACE_COLOR,
  WARM_GREY: '#e5e3e8',
  YELLOW: '#f0eedf',
  GREEN: '#d9ebe6',
  BLUE: '#dceaf6',
});
