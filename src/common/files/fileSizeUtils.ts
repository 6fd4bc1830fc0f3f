/** The units are decimal, the largest first. */
const SUFFIXES = ['GB', 'MB', 'KB', 'B'] as const;
type Suffix = (typeof SUFFIXES)[number];

const SUFFIX_DECIMALS: Record<Suffix, number> = { GB: 1, MB: 1, KB: 0, B: 0 };

const getDivisorForSuffix = (suffix: Suffix) => 1000 ** (SUFFIXES.length - 1 - SUFFIXES.indexOf(suffix));

function getSizeIn(suffix: Suffix, bytes: number, compact = false) {
  const value = bytes / getDivisorForSuffix(suffix);
  return value.toFixed(value >= (compact ? 10 : 100) ? 0 : SUFFIX_DECIMALS[suffix]);
}

const getFileSizeSuffix = (bytes: number) =>
  SUFFIXES.find((suffix) => Number(getSizeIn(suffix, bytes)) >= 1) ?? ('B' satisfies Suffix);

export function getFileSizeForDisplay(bytes = 0) {
  const suffix = getFileSizeSuffix(bytes);
  return `${getSizeIn(suffix, bytes)} ${suffix}`;
}

/** Both sizes in the unit of the total. */
function getFileSizeComparisonParts(partial: number, total: number, compact = false) {
  const suffix = getFileSizeSuffix(total);
  return {
    suffix,
    partialFormatted: getSizeIn(suffix, partial, compact),
    totalFormatted: getSizeIn(suffix, total, compact),
  };
}

/** Gives a text such as "3.4 / 12.0 MB". */
export function getFileSizeComparisonString(partial: number, total: number, compact = false) {
  const { suffix, partialFormatted, totalFormatted } = getFileSizeComparisonParts(partial, total, compact);
  return `${partialFormatted} / ${totalFormatted} ${suffix}`;
}
