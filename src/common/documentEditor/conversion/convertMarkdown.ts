import { type JsonContent, type JsonNode, type JsonNodeAttrs, JsonNodeType } from '../jsonContent.ts';
import { createTextNode } from './convertSimpleString.ts';
import { readMarkdownLine } from './readMarkdownLine.ts';

/** The fence of a code block, with what follows on its line: the language, or the first of the code. */
const FENCE = /^\s*(`{3,})([^`]*)$/;
const HEADING = /^(#{1,6})\s+(\S.*?)(?:\s+#+)?\s*$/;
const QUOTE = /^(?:>\s?)+(.*)$/;
/** An item's marker, tick box and text. A box needs no marker: many programs copy a checklist without any. */
const LIST_ITEM =
  /^\s*(?:([-*+•]|\d{1,3}[.)])\s+|(?=(?:\[[ x]\]|[☐☑☒])\s[^☐☑☒]*$))(?:(\[[ x]?\]|[☐☑☒])(?:\s+|$))?(.*)$/i;
const TABLE_ROW = /^\s*\|(.+)\|\s*$/;
/** The line between the head of a table and its rows. */
const TABLE_RULE = /^\s*\|[\s|:]*-[\s|:-]*$/;
const SECTION_BREAK = /^\s*([-*_])\1{2,}\s*$/;
/** A link with its address between "<" and ">", where nobody but a program writes one. */
const ENCLOSED_LINK = /\]\(<[a-z]+:[^<>]*>\)/i;

const isTableHead = (line: string, next = '') => TABLE_ROW.test(line) && TABLE_RULE.test(next);

const getIndentation = (line: string) => (/^\s*/.exec(line)?.[0] ?? '').replaceAll('\t', '    ').length;

/** An item holds whatever follows it further to the right. */
function findItemEnd(lines: string[], start: number) {
  const indentation = getIndentation(lines[start]);
  let end = start + 1;
  for (let next = end; next < lines.length; next++) {
    if (!lines[next].trim()) continue;
    if (getIndentation(lines[next]) <= indentation) break;
    end = next + 1;
  }
  return end;
}

/** A script's comments look like headings, and a single dash like a list: neither alone makes a text markdown. */
function isMarkdown(lines: string[]) {
  const isListed = (line = '') => LIST_ITEM.test(line);
  const hasNextItem = (index: number) => {
    const end = findItemEnd(lines, index);
    const next = lines[end] || lines[end + 1];
    // Lines whose numbers leap, such as dates, would lose them where they join words or another list.
    const isLeap = Math.abs(Number.parseInt(next, 10) - Number.parseInt(lines[index], 10)) > 1;
    return isListed(next) && !isLeap;
  };
  return (
    (lines.length > 1 && lines.every((line) => QUOTE.test(line))) ||
    lines.some(
      (line, index) =>
        FENCE.test(line) ||
        ENCLOSED_LINK.test(line) ||
        isTableHead(line, lines[index + 1]) ||
        (isListed(line) && hasNextItem(index)) ||
        (HEADING.test(line) && lines[index + 1]?.trim() === ''),
    )
  );
}

const outdent = (line: string, width: number) =>
  width ? line.replace(/^\s+/, (blanks) => blanks.replaceAll('\t', '    ').slice(width)) : line;

const createNode = (type: JsonNodeType, content: JsonNode[], attrs?: JsonNodeAttrs): JsonNode => ({
  type,
  ...(attrs && { attrs }),
  ...(content.length > 0 && { content }),
});

const createParagraph = (text: string) => createNode(JsonNodeType.paragraph, readMarkdownLine(text));

/** Reads the block that begins at a line, and says with which line it ends. Nothing where another kind begins. */
type BlockReader = (lines: string[], start: number) => { nodes: JsonNode[]; end: number } | undefined;

const readCode: BlockReader = (lines, start) => {
  const [, fence, info] = FENCE.exec(lines[start]) ?? [];
  if (!fence) return undefined;
  const closing = new RegExp(`^\\s*${fence}\`*\\s*$`);
  let end = start + 1;
  while (end < lines.length && !closing.test(lines[end])) end++;

  const isFirstLine = /\S\s+\S/.test(info);
  const written = lines.slice(start + 1, end).map((line) => outdent(line, getIndentation(lines[start])));
  const code = [...(isFirstLine ? [info] : []), ...written].join('\n');
  const attrs = { language: (!isFirstLine && info.trim()) || null };
  return { nodes: [createNode(JsonNodeType.codeBlock, code ? [createTextNode(code)] : [], attrs)], end: end + 1 };
};

/** A line of text with tabs between the cells, as a pasted table gives it. The head is bold, marked so or not. */
function createTableLine(line: string, isHead: boolean) {
  const cells = (TABLE_ROW.exec(line)?.[1] ?? '').split(/(?<!\\)\|/).map((cell) => cell.replaceAll('<br>', ' ').trim());
  const written = isHead ? cells.map((cell) => cell && `**${cell.replaceAll('**', '')}**`) : cells;
  return createParagraph(written.join('\t'));
}

const readTable: BlockReader = (lines, start) => {
  if (!isTableHead(lines[start], lines[start + 1])) return undefined;
  let end = start + 2;
  while (end < lines.length && TABLE_ROW.test(lines[end])) end++;
  const rows = lines.slice(start + 2, end).map((line) => createTableLine(line, false));
  return { nodes: [createTableLine(lines[start], true), ...rows], end };
};

const readSectionBreak: BlockReader = (lines, start) =>
  SECTION_BREAK.test(lines[start]) ? { nodes: [], end: start + 1 } : undefined;

const readHeading: BlockReader = (lines, start) => {
  const [, hashes, text] = HEADING.exec(lines[start]) ?? [];
  if (!hashes) return undefined;
  const heading = createNode(JsonNodeType.heading, readMarkdownLine(text), { level: hashes.length > 1 ? 2 : 1 });
  return { nodes: [heading], end: start + 1 };
};

/** A quote holds paragraphs only. What else is quoted stands by itself. */
const readQuote: BlockReader = (lines, start) => {
  let end = start;
  while (end < lines.length && QUOTE.test(lines[end])) end++;
  if (end === start) return undefined;
  const nodes: JsonNode[] = [];
  for (const node of readBlocks(lines.slice(start, end).map((line) => line.replace(QUOTE, '$1')))) {
    const last = nodes.at(-1);
    if (node.type !== JsonNodeType.paragraph) nodes.push(node);
    else if (last?.type === JsonNodeType.blockquote) last.content?.push(node);
    else nodes.push(createNode(JsonNodeType.blockquote, [node]));
  }
  return { nodes, end };
};

/** An item begins with a paragraph, be it empty. */
function readItemBlocks(text: string, lines: string[]) {
  const indentation = lines.reduce((least, line) => (line.trim() ? Math.min(least, getIndentation(line)) : least), 99);
  const written = [text, ...lines.map((line) => outdent(line, indentation))];
  if (FENCE.test(text)) return [createParagraph(''), ...readBlocks(written, true)];
  const { nodes, end } = readParagraph(written, 0, true);
  return [...nodes, ...readBlocks(written.slice(end), true)];
}

const readListItem: BlockReader = (lines, start) => {
  const [item, marker, box, text] = LIST_ITEM.exec(lines[start]) ?? [];
  if (!item) return undefined;
  const end = findItemEnd(lines, start);
  const blocks = readItemBlocks(text, lines.slice(start + 1, end));
  if (box) {
    const items = [createNode(JsonNodeType.taskItem, blocks, { checked: /[x☑☒]/i.test(box) })];
    return { nodes: [createNode(JsonNodeType.taskList, items)], end };
  }
  const number = Number.parseInt(marker, 10);
  const items = [createNode(JsonNodeType.listItem, blocks)];
  const list = Number.isNaN(number)
    ? createNode(JsonNodeType.bulletList, items)
    : createNode(JsonNodeType.orderedList, items, { start: number });
  return { nodes: [list], end };
};

const READERS = [readCode, readTable, readSectionBreak, readListItem, readHeading, readQuote];
const BLOCK_STARTS = [FENCE, SECTION_BREAK, LIST_ITEM, HEADING, QUOTE];

/** Each line is a paragraph, unless two blanks end the one before it. The lines of an item belong together. */
function readParagraph(lines: string[], start: number, isInItem: boolean) {
  const goesOn = (index: number) =>
    (isInItem || lines[index - 1].endsWith('  ')) &&
    !!lines[index]?.trim() &&
    !BLOCK_STARTS.some((pattern) => pattern.test(lines[index])) &&
    !isTableHead(lines[index], lines[index + 1]);
  let end = start + 1;
  while (goesOn(end)) end++;
  const [first, ...others] = lines.slice(start, end);
  const text = [first.trimEnd(), ...others.map((line) => line.trim())].join('\n');
  return { nodes: [createParagraph(isInItem ? text.trim() : text)], end };
}

/**
 * The items of a list arrive one by one, and join the list before them, unless a number leaps, as that of a date, or begins
 * anew. Markdown may give all items the same number.
 */
function addNode(nodes: JsonNode[], node: JsonNode, previous?: JsonNode) {
  const last = nodes.at(-1);
  const isList = node.content?.[0].type === JsonNodeType.listItem || node.content?.[0].type === JsonNodeType.taskItem;
  const [first, before, number] = [last, previous, node].map((list) => list?.attrs?.start);
  const isRepeated = number === first && number === before;
  const goesOn = isRepeated || number === Number(first) + (last?.content?.length ?? 0);
  if (isList && last?.type === node.type && goesOn) last.content?.push(...(node.content ?? []));
  else nodes.push(node);
}

function readBlocks(lines: string[], isInItem = false): JsonNode[] {
  const nodes: JsonNode[] = [];
  let previous: JsonNode | undefined;
  for (let index = 0; index < lines.length; ) {
    if (!lines[index].trim()) {
      index++;
      continue;
    }
    let block: ReturnType<BlockReader>;
    for (const read of READERS) block ??= read(lines, index);
    block ??= readParagraph(lines, index, isInItem);
    for (const node of block.nodes) {
      addNode(nodes, node, previous);
      previous = node;
    }
    index = block.end;
  }
  return nodes;
}

/** Reads a plain text that is written as markdown. Nothing for any other text. */
export function convertMarkdownToTiptapContent(text: string): JsonContent | undefined {
  const lines = text
    .replace(/^(?:\s*\n)+/, '')
    .trimEnd()
    .split(/\r\n?|\n/);
  if (!isMarkdown(lines)) return undefined;
  return { type: JsonNodeType.doc, content: readBlocks(lines) };
}
