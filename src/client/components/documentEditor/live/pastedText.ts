import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import type { EditorView } from '@tiptap/pm/view';
import { convertMarkdownToTiptapContent } from '#common/documentEditor/conversion/convertMarkdown.ts';
import { JsonNodeType, LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';
import { findClosestList } from '../listQueries.ts';

/** The editor's own indentation is made of spaces, and only those can be taken back by its keys. */
const replaceLeadingTabs = (line: string) => line.replace(/^\t+/, (tabs) => '    '.repeat(tabs.length));

/** A list goes on with one item for each line. */
function toItemsOfList(paragraphs: Node[], context: ResolvedPos): Node | Node[] {
  const list = findClosestList(context)?.node;
  const itemType = list?.firstChild?.type;
  const lines = paragraphs.filter(({ childCount }) => childCount > 0);
  return list && itemType && lines.length > 1
    ? list.type.create(
        null,
        lines.map((line) => itemType.create(null, line)),
      )
    : paragraphs;
}

function mapOuterText(content: Fragment, side: 'firstChild' | 'lastChild', change: (text: string) => string): Fragment {
  const node = content[side];
  if (!node) return content;
  const changed = node.text
    ? node.type.schema.text(change(node.text), node.marks)
    : node.copy(mapOuterText(node.content, side, change));
  return content.replaceChild(side === 'firstChild' ? 0 : content.childCount - 1, changed);
}

/** Blanks at the ends were copied as ones that do not break. */
function restoreOuterBlanks({ content, openStart, openEnd }: Slice) {
  const started = mapOuterText(content, 'firstChild', (text) => text.replace(/^\u00a0/, ' '));
  return new Slice(
    mapOuterText(started, 'lastChild', (text) => text.replace(/\u00a0$/, ' ')),
    openStart,
    openEnd,
  );
}

const isList = (node?: Node) => !!node && LIST_CONTAINER_TYPES.has(node.type.name);

/** A whole list that is pasted behind words begins below them. Its first item would else join them, and lose its number. */
function setPastedListApart(slice: Slice, { state: { selection } }: Pick<EditorView, 'state'>): Slice {
  const { depth, parentOffset } = selection.$from;
  const isBehindWords = depth === 1 && parentOffset > 0;
  const [first, second] = slice.content.content;
  const isWhole = isList(first) && (isList(second) || first.childCount > 1);
  return isBehindWords && isWhole ? new Slice(slice.content, 0, slice.openEnd) : slice;
}

const getBreak = ({ type }: Node) => (type.name === JsonNodeType.hardBreak ? '\n' : '');

type PasteTarget = Pick<EditorView, 'state' | 'dragging'>;

/**
 * A single line goes into the words at the caret, whose line keeps its kind: a word out of a list makes no item of it.
 * A line that is marked whole gives way to a heading or an item. What is dragged goes elsewhere, perhaps into an empty line.
 */
function joinPastedLine(slice: Slice, { state: { selection, schema }, dragging }: PasteTarget): Slice {
  const { $from, $to, empty } = selection;
  const { parent } = $from;
  const hasLineEnd = slice.content.textBetween(0, slice.content.size, '\n', getBreak).includes('\n');
  if (dragging || hasLineEnd || !parent.isTextblock || parent.childCount === 0) return slice;
  const isLineMarked = !empty && $from.parentOffset === 0 && $to.parentOffset === $to.parent.content.size;
  if (isLineMarked && slice.content.firstChild?.type !== schema.nodes.paragraph) return slice;
  let line = slice.content;
  while (line.firstChild?.isBlock) line = line.firstChild.content;
  return new Slice(line, 0, 0);
}

/** All of a text is copied in closed blocks. Behind these, the caret would go on to the next line. */
function keepCaretAtPastedEnd(slice: Slice, { state: { selection } }: PasteTarget): Slice {
  const { parent, parentOffset } = selection.$to;
  const { openEnd } = parentOffset === parent.content.size ? Slice.maxOpen(slice.content) : slice;
  return new Slice(slice.content, slice.openStart, openEnd);
}

export const fitPastedSlice = (slice: Slice, view: PasteTarget): Slice =>
  keepCaretAtPastedEnd(joinPastedLine(setPastedListApart(restoreOuterBlanks(slice), view), view), view);

/**
 * Reads markdown as what it stands for, unless the text is to be pasted plainly. Any other text becomes one paragraph
 * for each line, the empty ones included.
 */
export function readPastedLines(text: string, context: ResolvedPos, isPlain = false): Slice {
  const { schema } = context.doc.type;
  const markdown = isPlain || !schema.nodes[JsonNodeType.bulletList] ? undefined : convertMarkdownToTiptapContent(text);
  if (markdown) {
    const { content } = schema.nodeFromJSON(markdown);
    // Behind words, also of an item, the first of numbered steps would join them, and the others would lose their numbers.
    const isBelowWords = context.parentOffset > 0 && content.firstChild?.type.name === JsonNodeType.orderedList;
    return Slice.maxOpen(isBelowWords ? content.addToStart(schema.nodes[JsonNodeType.paragraph].create()) : content);
  }

  const lines = text.replace(/\r\n?/g, '\n').split('\n').map(replaceLeadingTabs);
  const paragraphs: Node[] = lines.map((line) =>
    schema.nodes[JsonNodeType.paragraph].create(null, line ? schema.text(line, context.marks()) : null),
  );
  return Slice.maxOpen(Fragment.from(toItemsOfList(paragraphs, context)));
}
