type TextRange = { offset: number; length: number };

/** The text, cut wherever a range begins or ends, each piece with the ranges that cover it. */
export function cutAtRanges<Range extends TextRange>(text: string, ranges: readonly Range[]) {
  const edges = ranges.flatMap(({ offset, length }) => [offset, offset + length]);
  const starts = [...new Set([0, ...edges])].filter((edge) => edge >= 0 && edge < text.length).sort((a, b) => a - b);
  const pieces = starts.map((start, index) => ({
    text: text.slice(start, starts[index + 1]),
    covering: [] as Range[],
  }));
  const places = new Map(starts.map((start, index) => [start, index]));
  for (const range of ranges) {
    const end = range.offset + range.length;
    const first = places.get(Math.max(range.offset, 0)) ?? starts.length;
    for (let index = first; starts[index] < end; index++) pieces[index].covering.push(range);
  }
  return pieces;
}

/** Takes ranges in reading order. Those of one group that touch become one. */
export function collapseRanges<Range extends TextRange>(ranges: readonly Range[], getGroup: (range: Range) => unknown) {
  const groups = new Map<unknown, Range[]>();
  for (const range of ranges) {
    const group = groups.get(getGroup(range)) ?? [];
    const last = group.at(-1);
    if (last && last.offset + last.length === range.offset) last.length += range.length;
    else group.push({ ...range });
    groups.set(getGroup(range), group);
  }
  return [...groups.values()].flat();
}
