import type { CellFormattingOptions, CellTextAlignment, CellTypeName, CellTypeObject } from '../tableTypes.ts';

export const DEFAULT_CURRENCY = 'USD';
export const AUTO_DECIMALS = 'auto';
export const MAX_DECIMALS = 20;

type CellTypeDefinition = {
  displayName: string;
  icon: string;
  alignment: CellTextAlignment;
  /** The options that the type has, with their defaults. */
  formattingOptions?: CellFormattingOptions;
};

/** The types are in the order of the menu. */
export const CELL_TYPE_DEFINITIONS = {
  AUTO: { displayName: 'Automatic', icon: 'cell-type-auto', alignment: 'LEFT', formattingOptions: undefined },
  TEXT: { displayName: 'Text', icon: 'cell-type-text', alignment: 'LEFT', formattingOptions: undefined },
  NUMBER: {
    displayName: 'Number',
    icon: 'cell-type-number',
    alignment: 'RIGHT',
    formattingOptions: { decimals: AUTO_DECIMALS, thousandsSeparator: false, accounting: false },
  },
  CURRENCY: {
    displayName: 'Currency',
    icon: 'cell-type-currency',
    alignment: 'RIGHT',
    formattingOptions: {
      decimals: AUTO_DECIMALS,
      thousandsSeparator: true,
      accounting: false,
      currency: DEFAULT_CURRENCY,
      currencyDisplay: 'narrowSymbol',
    },
  },
  PERCENTAGE: {
    displayName: 'Percentage',
    icon: 'cell-type-percentage',
    alignment: 'RIGHT',
    formattingOptions: { decimals: AUTO_DECIMALS, thousandsSeparator: false },
  },
  DATE_TIME: {
    displayName: 'Date & time',
    icon: 'cell-type-datetime',
    alignment: 'RIGHT',
    formattingOptions: {
      dateFormat: 'NUMERIC',
      timeFormat: 'NONE',
      timeInBrackets: false,
      hasTime: false,
      hasSeconds: false,
    },
  },
  CHECKBOX: { displayName: 'Checkbox', icon: 'cell-type-checkbox', alignment: 'CENTER', formattingOptions: undefined },
} as const satisfies Record<CellTypeName, CellTypeDefinition>;

export const CELL_TYPE_NAMES = Object.keys(CELL_TYPE_DEFINITIONS) as CellTypeName[];

export const getDefaultTypeObject = (name: CellTypeName): CellTypeObject => ({
  name,
  ...CELL_TYPE_DEFINITIONS[name].formattingOptions,
});
