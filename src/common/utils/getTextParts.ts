import { asObject } from './immutableHelper.ts';

/** Offset and length are in UTF-16 units. */
export type MatchRange = { offset: number; length: number };
type TextPart = { text: string; isMatch: boolean };

type MarkedText = { text: string; ranges?: readonly (MatchRange | { toJS(): unknown })[] | null };

const orderByOffset = (a: MatchRange, b: MatchRange) => a.offset - b.offset;

/** The parts, read in order, give back the whole text. The ranges must not overlap. */
export function getTextParts({ text, ranges }: MarkedText): TextPart[] {
  if (!ranges?.length) return [{ text, isMatch: false }];

  const parts: TextPart[] = [];
  let end = 0;
  for (const { offset, length } of ranges.map(asObject<MatchRange>).sort(orderByOffset)) {
    if (offset > end) parts.push({ text: text.slice(end, offset), isMatch: false });
    end = offset + length;
    parts.push({ text: text.slice(offset, end), isMatch: true });
  }
  if (end < text.length) parts.push({ text: text.slice(end), isMatch: false });
  return parts;
}
