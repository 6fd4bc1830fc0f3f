import { type JsonContent, type JsonMark, type JsonNode, JsonNodeType } from '../jsonContent.ts';

export const createTextNode = (text: string, marks: JsonMark[] = []): JsonNode =>
  marks.length ? { type: JsonNodeType.text, text, marks } : { type: JsonNodeType.text, text };

/** Text nodes, with a hard break for each line break. */
export const createInlineNodes = (text: string, marks?: JsonMark[]): JsonNode[] =>
  text
    .split(/\r\n?|\n/)
    .flatMap((line, index) => [
      ...(index ? [{ type: JsonNodeType.hardBreak }] : []),
      ...(line ? [createTextNode(line, marks)] : []),
    ]);

/** One paragraph. The text is taken character for character, never as markup. */
export function convertSimpleStringToTiptapContent(text = ''): JsonContent {
  const paragraph = { type: JsonNodeType.paragraph, ...(text && { content: createInlineNodes(text) }) };
  return { type: JsonNodeType.doc, content: [paragraph] };
}
