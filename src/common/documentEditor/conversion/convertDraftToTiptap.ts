import {
  type JsonContent,
  JsonMarkType,
  type JsonNode,
  type JsonNodeAttrs,
  JsonNodeType,
  LIST_CONTAINER_TYPES,
} from '../jsonContent.ts';
import type { RawBlock, RawContent } from '../rawContent.ts';
import { splitIntoMarkedRuns } from './convertDraftMarks.ts';
import { createInlineNodes, createTextNode } from './convertSimpleString.ts';

type EntityMap = RawContent['entityMap'];

const LIST_TYPES = new Map<string, JsonNodeType>([
  ['unordered-list-item', JsonNodeType.bulletList],
  ['ordered-list-item', JsonNodeType.orderedList],
  ['checklist', JsonNodeType.taskList],
]);

const createNode = (type: JsonNodeType, attrs?: JsonNodeAttrs, content: JsonNode[] = []): JsonNode => ({
  type,
  ...(attrs && { attrs }),
  ...(content.length > 0 && { content }),
});

function getChildren(node: JsonNode): JsonNode[] {
  node.content ??= [];
  return node.content;
}

function append(siblings: JsonNode[], node: JsonNode): JsonNode {
  siblings.push(node);
  return node;
}

/** The last sibling if it is of this type, else a new one. */
function continueNode(siblings: JsonNode[], type: JsonNodeType): JsonNode {
  const last = siblings.at(-1);
  if (last?.type === type) return last;
  return append(siblings, createNode(type, type === JsonNodeType.orderedList ? { start: 1 } : undefined));
}

function getAlignment({ data }: RawBlock): JsonNodeAttrs | undefined {
  if (data?.['text-align-center']) return { textAlign: 'center' };
  return data?.['text-align-right'] ? { textAlign: 'right' } : undefined;
}

const createTextNodes = (block: RawBlock, entityMap: EntityMap) =>
  splitIntoMarkedRuns(block, entityMap).map(({ text, marks }) => createTextNode(text, marks));

function createParagraph(block: RawBlock, entityMap: EntityMap): JsonNode {
  const content = splitIntoMarkedRuns(block, entityMap).flatMap(({ text, marks }) => createInlineNodes(text, marks));
  const alignment = block.type === 'checklist' ? undefined : getAlignment(block);
  return createNode(JsonNodeType.paragraph, alignment ?? { textAlign: 'left' }, content);
}

/** Bulleted and numbered items nest in each other, checklists only in checklists. */
const canNestIn = (node: JsonNode | undefined, listType: JsonNodeType): node is JsonNode =>
  !!node &&
  LIST_CONTAINER_TYPES.has(node.type) &&
  (node.type === JsonNodeType.taskList) === (listType === JsonNodeType.taskList);

/** The nodes among which the list of an item of this depth stands. A jump in depth nests by one level only. */
function findListPlace(siblings: JsonNode[], listType: JsonNodeType, depth: number): JsonNode[] {
  if (!(depth > 0)) return siblings;
  const last = siblings.at(-1);
  const items = getChildren(canNestIn(last, listType) ? last : continueNode(siblings, listType));
  const place = getChildren(items.at(-1) ?? append(items, createNode(JsonNodeType.listItem)));
  return canNestIn(place.at(-1), listType) ? findListPlace(place, listType, depth - 1) : place;
}

function addListItem(nodes: JsonNode[], listType: JsonNodeType, block: RawBlock, paragraph: JsonNode) {
  const item =
    listType === JsonNodeType.taskList
      ? createNode(JsonNodeType.taskItem, { checked: !!block.data?.checked }, [paragraph])
      : createNode(JsonNodeType.listItem, undefined, [paragraph]);
  getChildren(continueNode(findListPlace(nodes, listType, block.depth), listType)).push(item);
}

function addCodeLine(nodes: JsonNode[], line: JsonNode[]) {
  const isContinued = nodes.at(-1)?.type === JsonNodeType.codeBlock;
  // A code block admits no mentions.
  const texts = line.map((node) =>
    node.marks?.[0].type === JsonMarkType.textMention ? createTextNode(node.text ?? '') : node,
  );
  getChildren(continueNode(nodes, JsonNodeType.codeBlock)).push(
    ...(isContinued ? [createTextNode('\n')] : []),
    ...texts,
  );
}

function addBlock(nodes: JsonNode[], block: RawBlock, entityMap: EntityMap) {
  const listType = LIST_TYPES.get(block.type);
  if (listType) {
    addListItem(nodes, listType, block, createParagraph(block, entityMap));
  } else if (block.type === 'header-one' || block.type === 'header-two') {
    const attrs = { ...getAlignment(block), level: block.type === 'header-one' ? 1 : 2 } as const;
    nodes.push(createNode(JsonNodeType.heading, attrs, createTextNodes(block, entityMap)));
  } else if (block.type === 'small-text') {
    nodes.push(createNode(JsonNodeType.smallText, getAlignment(block), createTextNodes(block, entityMap)));
  } else if (block.type === 'code-block') {
    addCodeLine(nodes, createTextNodes(block, entityMap));
  } else if (block.type === 'blockquote') {
    getChildren(continueNode(nodes, JsonNodeType.blockquote)).push(createParagraph(block, entityMap));
  } else {
    nodes.push(createParagraph(block, entityMap));
  }
}

/** A list that begins indented was given a parent item without text. That gives way to the items of all its lists. */
function stripEmptyParentLists(node: JsonNode): JsonNode {
  if (!LIST_CONTAINER_TYPES.has(node.type)) return node;
  const content = getChildren(node).flatMap((item) => {
    const children = getChildren(item);
    return children[0].type === JsonNodeType.paragraph ? item : children.flatMap(getChildren);
  });
  return { ...node, content };
}

/** Throws for content that is not well formed. */
export function convertDraftToTiptap({ blocks, entityMap }: RawContent): JsonContent {
  const nodes: JsonNode[] = [];
  for (const block of blocks) addBlock(nodes, block, entityMap ?? {});
  return { type: JsonNodeType.doc, content: nodes.map(stripEmptyParentLists) };
}

/** A caption is one paragraph: its blocks become the lines of a single block. */
export function prepareDraftJsCaptionForConversion(content: RawContent): RawContent {
  const { blocks } = content;
  const text = blocks.map((block) => block.text).join('\n');
  const folded: RawBlock = { ...blocks[0], text, type: 'unstyled', depth: 0, inlineStyleRanges: [], entityRanges: [] };

  let start = 0;
  const shift = <Range extends { offset: number }>(range: Range) => ({ ...range, offset: range.offset + start });
  for (const block of blocks) {
    folded.inlineStyleRanges.push(...block.inlineStyleRanges.map(shift));
    folded.entityRanges.push(...block.entityRanges.map(shift));
    start += block.text.length + 1;
  }
  return { ...content, blocks: [folded] };
}
