import { isEqualJson } from '../../utils/equality.ts';
import { type JsonContent, JsonNodeType } from '../jsonContent.ts';
import { getIdentity } from './blockIdentity.ts';
import { mergeLines } from './mergeLines.ts';
import { fromLines, toLines } from './textLines.ts';

export const isSameText = (a: JsonContent | undefined, b: JsonContent) =>
  isEqualJson(a, b) || (!!a && getIdentity(a.content) === getIdentity(b.content));

/** One text with the edits of two that were both made from `base`: line by line, and within a line word by word. */
export function mergeTexts(base: JsonContent | undefined, edited: JsonContent, stored: JsonContent): JsonContent {
  if (isSameText(base, stored) || isSameText(edited, stored)) return edited;
  if (isSameText(base, edited)) return stored;
  const [before, own, other] = [base, edited, stored].map((text) => toLines(text?.content ?? []));
  const content = fromLines(mergeLines(before, own, other));
  return { ...stored, content: content.length > 0 ? content : [{ type: JsonNodeType.paragraph }] };
}
