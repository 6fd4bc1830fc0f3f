/*
 * Appends one stored text to another and turns both into node content unless both are made of
 * blocks.
 */
import { mergeRawState } from '../utils/editor/rawUtils.ts';
import { toTiptapContent } from './conversion/toTiptapContent.ts';
import { isRawContent } from './getEditorType.ts';
import { type JsonContent, JsonNodeType } from './jsonContent.ts';

const isText = (node: { type: string } | undefined) => node?.type === JsonNodeType.text;

function mergeTiptapDocs(first: JsonContent, second: JsonContent): JsonContent {
  const [last, next] = [first.content.at(-1), second.content[0]];
  if (!last || !isText(last.content?.at(-1)) || !isText(next?.content?.[0])) {
    return { ...first, content: [...first.content, ...second.content] };
  }
  // Text that meets text runs on in one block, which keeps the type and attributes of the first:
  // `ab` and `cd` become `abcd`, with no blank between. Lists stay apart, as their last child is
  // an item.
  const joined = { ...last, content: [...(last.content ?? []), ...(next.content ?? [])] };
  return { ...first, content: [...first.content.slice(0, -1), joined, ...second.content.slice(1)] };
}

/** Appends one stored text to another. Only two texts of blocks stay blocks. */
export function mergeEditorJson(first: unknown, second: unknown): unknown {
  // An empty side returns the other unconverted.
  if (!second) return first;
  if (!first) return second;
  return isRawContent(first) && isRawContent(second)
    ? mergeRawState(first, second)
    : mergeTiptapDocs(toTiptapContent(first), toTiptapContent(second));
}
