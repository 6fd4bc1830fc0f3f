/** Decimal units, largest first. */
const UNITS = [
  { suffix: 'GB', divisor: 1e9, decimals: 1 },
  { suffix: 'MB', divisor: 1e6, decimals: 1 },
  { suffix: 'KB', divisor: 1e3, decimals: 0 },
] as const;
const BYTE = { suffix: 'B', divisor: 1, decimals: 0 } as const;

type Unit = (typeof UNITS)[number] | typeof BYTE;

function getSizeIn({ divisor, decimals }: Unit, bytes: number, compact = false) {
  const value = bytes / divisor;
  return value.toFixed(value >= (compact ? 10 : 100) ? 0 : decimals);
}

const getUnit = (bytes: number) => UNITS.find((unit) => Number(getSizeIn(unit, bytes)) >= 1) ?? BYTE;

export function getFileSizeForDisplay(bytes = 0) {
  const unit = getUnit(bytes);
  return `${getSizeIn(unit, bytes)} ${unit.suffix}`;
}

/** "3.4 / 12 MB": both in the unit of the total. */
export function getFileSizeComparisonString(partial: number, total: number, compact = false) {
  const unit = getUnit(total);
  return `${getSizeIn(unit, partial, compact)} / ${getSizeIn(unit, total, compact)} ${unit.suffix}`;
}
