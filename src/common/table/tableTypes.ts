export type CellTypeName = 'AUTO' | 'TEXT' | 'NUMBER' | 'CURRENCY' | 'PERCENTAGE' | 'DATE_TIME' | 'CHECKBOX';
export type CellTextAlignment = 'LEFT' | 'CENTER' | 'RIGHT';
export type CellVerticalAlignment = 'TOP' | 'MIDDLE' | 'BOTTOM';
export type CellDateFormat = 'NUMERIC' | 'ISO' | 'MEDIUM' | 'LONG' | 'FULL' | 'DAY_AND_MONTH' | 'NONE';
export type CellTimeFormat =
  'TWELVE_HOUR' | 'TWELVE_HOUR_SECONDS' | 'TWENTY_FOUR_HOUR' | 'TWENTY_FOUR_HOUR_SECONDS' | 'NONE';
export type CellCurrencyDisplay = 'narrowSymbol' | 'symbol' | 'code' | 'name';

export type CellFormattingOptions = {
  currency?: string;
  currencyDisplay?: CellCurrencyDisplay;
  /** "auto", or "0" to "20". */
  decimals?: string;
  thousandsSeparator?: boolean;
  accounting?: boolean;
  dateFormat?: CellDateFormat;
  timeFormat?: CellTimeFormat;
  timeInBrackets?: boolean;
  hasTime?: boolean;
  hasSeconds?: boolean;
};

export type CellFormattingOption = keyof CellFormattingOptions;

export type CellTypeObject = CellFormattingOptions & { name: CellTypeName };

export type TableCell = {
  /** A formula, rich text behind its prefix, or plain text. Numbers and dates are written alike in every locale. */
  value: string | null;
  /** Without a type, what is typed decides. */
  type?: CellTypeObject;
  /** Inline styles of the block format, for the whole cell. */
  textStyle?: string[];
  background?: string;
  textAlignment?: CellTextAlignment;
  verticalAlignment?: CellVerticalAlignment;
};

/** Rows of equal length. */
export type TableData = TableCell[][];
/** What tells a row or a column from the others, wherever it is moved. */
export type LineIds = Record<TableAxis, string[]>;
export type TableContent = { data: TableData; colWidthsGU: number[]; lineIds?: LineIds };

/** A table with some of its cells. Whoever reads it has all others in another state of the same table. */
export type TableExcerpt = {
  lineIds: LineIds;
  colWidthsGU: number[];
  cells: (CellCoords & { cell: TableCell })[];
  /** Of an edit that the service passes on: the lines that it has put in. All others were there before. */
  newLineIds?: LineIds;
};

/** The table that an edit was made on, and the one that it has led to, each with the cells in which they differ. */
export type TableEdit = { tableBase: TableExcerpt; tableEdit: TableExcerpt };

export type TableAxis = 'row' | 'col';
export type CellCoords = Record<TableAxis, number>;

/** A range leads from where a selection began to where it ended. One that began on a header starts at -1. */
export type CellSelectionRange = [startRow: number, startCol: number, endRow: number, endCol: number];

/** How the user who types writes numbers, dates and amounts. */
export type InputSettings = { locale: string; currency?: string };
