import { toTiptapContent } from '../documentEditor/conversion/toTiptapContent.ts';
import { type JsonContent, JsonMarkType, type JsonNode, JsonNodeType } from '../documentEditor/jsonContent.ts';
import { deepEqual } from '../utils/equality.ts';

const isInline = ({ type }: JsonNode) =>
  type === JsonNodeType.text || type === JsonNodeType.hardBreak || type === JsonNodeType.mention;

function getLines(node: JsonNode): JsonNode[][] {
  const content = node.content ?? [];
  return content.every(isInline) ? [content] : content.flatMap(getLines);
}

/** Stored text of any kind as the content of one paragraph. */
export const getInlineNodes = (stored: unknown): JsonNode[] =>
  getLines(toTiptapContent(stored)).flatMap((line, index) =>
    index ? [{ type: JsonNodeType.hardBreak }, ...line] : line,
  );

/** The length of the nodes in the editor's positions. */
export const getInlineSize = (nodes: JsonNode[]) => nodes.reduce((size, { text }) => size + (text?.length ?? 1), 0);

export function toTaskText(nodes: JsonNode[]): JsonContent {
  const content: JsonNode[] = [];
  for (const node of nodes) {
    const last = content.at(-1);
    const continuesLast = last?.text && node.text && deepEqual(last.marks ?? [], node.marks ?? []);
    if (continuesLast) content[content.length - 1] = { ...last, text: `${last.text}${node.text}` };
    else content.push(node);
  }
  return {
    type: JsonNodeType.doc,
    content: [{ type: JsonNodeType.paragraph, ...(content.length > 0 && { content }) }],
  };
}

function withoutStrike({ marks = [], ...node }: JsonNode): JsonNode {
  const kept = marks.filter(({ type }) => type !== JsonMarkType.strike);
  return kept.length > 0 ? { ...node, marks: kept } : node;
}

/** A pasted line that is struck through from end to end is a finished to-do. */
export function readPastedTask(line: JsonContent): { textContent: JsonContent; isComplete?: true } {
  const nodes = getInlineNodes(line);
  const isStruck =
    nodes.length > 0 && nodes.every(({ marks }) => marks?.some(({ type }) => type === JsonMarkType.strike));
  return isStruck ? { textContent: toTaskText(nodes.map(withoutStrike)), isComplete: true } : { textContent: line };
}
