import { type JsonContent, type JsonMark, JsonMarkType, type JsonNode, JsonNodeType } from '../jsonContent.ts';
import { createNodeKey } from '../nodeKeys.ts';
import type { RawBlock, RawBlockType } from '../rawContent.ts';
import { convertDraftToTiptap } from './convertDraftToTiptap.ts';
import { createInlineNodes } from './convertSimpleString.ts';

/** With what follows on its line: the language, or the first of the code. */
const FENCE = /^\s*`{3,}([^`]*)$/;
const HEADING = /^(#{1,6})\s+(\S.*?)\s*#*$/;
const QUOTE = /^>\s?(.*)$/;
/** Indentation, marker, tick box, text. */
const LIST_ITEM = /^(\s*)([-*+•]|\d{1,3}[.)])\s+(?:\[([ xX]?)\]\s+)?(\S.*)$/;
const TABLE_ROW = /^\s*\|(.+)\|\s*$/;
/** Between the head of a table and its rows. */
const TABLE_RULE = /^\s*\|[\s|:]*-[\s|:-]*$/;
const SECTION_BREAK = /^\s*([-*_])\1{2,}\s*$/;

/**
 * The first group of each is the marked text. It holds no second opening sign: every sign that is never closed would
 * else be followed to the end of the line.
 */
const INLINE_PATTERNS: [JsonMark['type'], RegExp][] = [
  [JsonMarkType.code, /(?<!`)`+([^`]+)`+/],
  [JsonMarkType.bold, /\*\*(?!\s|\*\*)((?:(?!\*\*(?!\*)).)+)(?<=\S)\*\*/],
  [JsonMarkType.bold, /__(?!\s|__)((?:(?!__(?!_)).)+)(?<=\S)__/],
  [JsonMarkType.italic, /(?<![\w*\\])\*(?=[^\s*])([^*]+)(?<=\S)\*(?!\w)/],
  [JsonMarkType.italic, /(?<![\w\\])_(?=[^\s_])([^_]+)(?<=\S)_(?!\w)/],
  [JsonMarkType.strike, /~~(?=\S)((?:(?!~~).)+)(?<=\S)~~/],
  [JsonMarkType.link, /\[([^[\]]+)\]\(([a-z]+:(?:[^\s()]|\([^\s()]*\))+)(?:\s[^()]*)?\)/],
];
const ANY_INLINE = new RegExp(INLINE_PATTERNS.map(([, { source }]) => source).join('|'), 'gi');
const ESCAPED = /\\([!-/:-@[-`{-~])/g;

const isTableHead = (line: string, next = '') => TABLE_ROW.test(line) && TABLE_RULE.test(next);

/** The comments of a script look like headings, and a single dash like a list: those are left as they are. */
function isMarkdown(lines: string[]) {
  const isListed = (line = '') => LIST_ITEM.test(line);
  return lines.some(
    (line, index) =>
      FENCE.test(line) ||
      isTableHead(line, lines[index + 1]) ||
      (isListed(line) && isListed(lines[index + 1])) ||
      (HEADING.test(line) && lines[index + 1]?.trim() === ''),
  );
}

const createBlock = (text: string, type: RawBlockType = 'unstyled', more?: Partial<RawBlock>): RawBlock => ({
  ...{ key: createNodeKey(), text, type, depth: 0, inlineStyleRanges: [], entityRanges: [], data: {} },
  ...more,
});

function createListItem([, , marker, tick, text]: string[], depth: number) {
  if (tick !== undefined) return createBlock(text, 'checklist', { depth, data: { checked: /x/i.test(tick) } });
  return createBlock(text, /\d/.test(marker) ? 'ordered-list-item' : 'unordered-list-item', { depth });
}

/** A line of text with tabs between the cells, as a pasted table gives it. The head is bold, marked so or not. */
function createTableLine(row: string, isHead: boolean) {
  const cells = row.split(/(?<!\\)\|/).map((cell) => cell.trim());
  const written = isHead ? cells.map((cell) => cell && `**${cell.replaceAll('**', '')}**`) : cells;
  return createBlock(written.join('\t'));
}

function readBlocks(lines: string[]): RawBlock[] {
  const blocks: RawBlock[] = [];
  /** Of the items that the line may be nested in, the outermost first. */
  let indentations: number[] = [];
  let isCode = false;
  let isTable = false;

  for (const [index, line] of lines.entries()) {
    const [item, heading, quote] = [LIST_ITEM, HEADING, QUOTE].map((pattern) => pattern.exec(line));
    const last = blocks.at(-1);
    const row = TABLE_ROW.exec(line);
    const fence = FENCE.exec(line);
    const isHead = isTableHead(line, lines[index + 1]);
    isTable = !!row && (isTable || isHead);
    if (fence) {
      isCode = !isCode;
      if (/\S\s+\S/.test(fence[1])) blocks.push(createBlock(fence[1], 'code-block'));
    } else if (isCode) {
      blocks.push(createBlock(line, 'code-block'));
    } else if (row && isTable) {
      indentations = [];
      if (!TABLE_RULE.test(line)) blocks.push(createTableLine(row[1], isHead));
    } else if (SECTION_BREAK.test(line)) {
      indentations = [];
    } else if (item) {
      const indentation = item[1].replaceAll('\t', '    ').length;
      indentations = [...indentations.filter((outer) => outer < indentation), indentation];
      blocks.push(createListItem(item, indentations.length - 1));
    } else if (last && indentations.length > 0 && /^\s+\S/.test(line)) {
      last.text += `\n${line.trim()}`;
    } else if (line.trim()) {
      indentations = [];
      if (heading) blocks.push(createBlock(heading[2], heading[1] === '#' ? 'header-one' : 'header-two'));
      else blocks.push(quote ? createBlock(quote[1], 'blockquote') : createBlock(line));
    }
  }
  return blocks;
}

function readInlineNodes(text: string, marks: JsonMark[] = []): JsonNode[] {
  const readPlain = (from: number, to?: number) =>
    createInlineNodes(text.slice(from, to).replace(ESCAPED, '$1'), marks);
  const pieces: JsonNode[][] = [];
  let end = 0;
  for (const match of text.matchAll(ANY_INLINE)) {
    const [written, ...groups] = match;
    const kind = groups.findIndex((group) => group !== undefined);
    const [type] = INLINE_PATTERNS[kind];
    const href = groups[INLINE_PATTERNS.length];
    const readInner = type === JsonMarkType.code ? createInlineNodes : readInlineNodes;
    pieces.push(readPlain(end, match.index));
    pieces.push(readInner(groups[kind], [...marks, { type, ...(href && { attrs: { href } }) }]));
    end = match.index + written.length;
  }
  return [...pieces, readPlain(end)].flat();
}

function formatTexts(node: JsonNode): JsonNode {
  if (node.type === JsonNodeType.codeBlock || !node.content) return node;
  return {
    ...node,
    content: node.content.flatMap((child) => (child.text ? readInlineNodes(child.text) : formatTexts(child))),
  };
}

/** Reads a plain text that is written as markdown. Nothing for any other text. */
export function convertMarkdownToTiptapContent(text: string): JsonContent | undefined {
  const lines = text.trim().split(/\r\n?|\n/);
  if (!isMarkdown(lines)) return undefined;
  const { type, content } = convertDraftToTiptap({ blocks: readBlocks(lines), entityMap: {} });
  return { type, content: content.map(formatTexts) };
}
