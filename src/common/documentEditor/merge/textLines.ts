// A document as a flat row of lines. To split a paragraph is then to put a line's end between its words.
import { isTiptapTextBlockNodeType, type JsonNode, JsonNodeType, LIST_CONTAINER_TYPES } from '../jsonContent.ts';

/**
 * A block without its content. "new" and "apart" begin one: a new list goes on with one of its kind right before it.
 * Without either the line lies in the same block as the line before.
 */
export type PathNode = Omit<JsonNode, 'content'> & { begins?: 'new' | 'apart' };

/** A line's path leads from the outermost list or quotation to the text block itself. */
export type Line = { path: PathNode[]; content: JsonNode[] };

const isItem = ({ type }: PathNode) => type === JsonNodeType.listItem || type === JsonNodeType.taskItem;
const isList = ({ type }: PathNode) => LIST_CONTAINER_TYPES.has(type);

/** Blocks of one kind can turn into each other. */
function getKind(node: PathNode) {
  if (isTiptapTextBlockNodeType(node.type)) return 'text';
  if (isList(node)) return 'list';
  return isItem(node) ? 'item' : node.type;
}

export const isSameKind = (a: PathNode, b: PathNode) => getKind(a) === getKind(b);

export const toLines = (blocks: readonly JsonNode[], outer: readonly PathNode[] = []): Line[] =>
  blocks.flatMap(({ content: stored, ...block }, index) => {
    const content = stored ?? [];
    if (isTiptapTextBlockNodeType(block.type) || content.length === 0)
      return [{ path: [...outer, { ...block, begins: 'apart' }], content }];
    const lines = toLines(content, [...outer, block]);
    const isApart = isItem(block) || blocks[index - 1]?.type === block.type;
    lines[0].path[outer.length] = { ...block, begins: isApart ? 'apart' : 'new' };
    return lines;
  });

const goesOn = (open: JsonNode | undefined, node: PathNode) =>
  !!open && isSameKind(open, node) && (!node.begins || (node.begins === 'new' && open.type === node.type));

/** An item begins with a text of its own. One whose text is gone gives its place to the item within. */
function withoutBareItems(path: readonly PathNode[]) {
  const isBare = (index: number) =>
    index >= 0 && isItem(path[index]) && index + 2 < path.length && isList(path[index + 1]);
  return path.filter((_node, index) => !isBare(index) && !isBare(index - 1));
}

/** An item takes the type that its list asks for: somebody else may have changed the list's kind meanwhile. */
function getTypeWithin(parent: JsonNode | undefined, node: PathNode) {
  if (!parent || !isItem(node)) return node.type;
  return parent.type === JsonNodeType.taskList ? JsonNodeType.taskItem : JsonNodeType.listItem;
}

export function fromLines(lines: readonly Line[]): JsonNode[] {
  const blocks: JsonNode[] = [];
  /** How many copies of each key were told apart. */
  const keys = new Map<string, number>();
  let open: JsonNode[] = [];

  /** Two people who split one paragraph leave its key twice. A random one would differ from window to window. */
  function withOwnKey({ begins: _, ...node }: PathNode) {
    const key = node.attrs?.key;
    if (!key) return node;
    let [ownKey, copies] = [key, keys.get(key) ?? 0];
    while (keys.has(ownKey)) ownKey = `${key}${++copies}`;
    keys.set(ownKey, 0).set(key, copies);
    return { ...node, attrs: { ...node.attrs, key: ownKey } };
  }

  for (const { path, content } of lines) {
    const depth = path.findIndex((node, index) => !goesOn(open[index], node));
    open = open.slice(0, depth);
    for (const node of withoutBareItems(path.slice(depth))) {
      const parent = open.at(-1);
      const block = { ...withOwnKey(node), type: getTypeWithin(parent, node) };
      if (parent) parent.content ??= [];
      (parent?.content ?? blocks).push(block);
      open.push(block);
    }
    if (content.length > 0) open[open.length - 1].content = content;
  }
  return blocks;
}
