// Cells are stored with rich text in the block format, but drawn and edited in the node format.
import { intersection, isEqual, without } from 'es-toolkit';
import {
  DRAFT_BACKGROUND_COLOR_PREFIX,
  DRAFT_TEXT_COLOR_PREFIX,
  splitIntoMarkedRuns,
} from '../documentEditor/conversion/convertDraftMarks.ts';
import { createInlineNodes } from '../documentEditor/conversion/convertSimpleString.ts';
import { type JsonContent, type JsonMark, JsonNodeType } from '../documentEditor/jsonContent.ts';
import { createRawBlock, type RawContent } from '../documentEditor/rawContent.ts';
import { getTiptapNodeText } from '../documentEditor/richContentQueries.ts';
import { createNewCellData } from './cellTypes/tableCellTypeUtils.ts';
import {
  isCellValueInDraftFormat,
  parseCellContentString,
  stringifyCellContent,
} from './tableCellContentStringUtils.ts';
import { isFormula } from './tableCellDataPropertyUtils.ts';
import type { InputSettings, TableCell } from './tableTypes.ts';

type Run = { text: string; styles: string[]; url?: string };

const STYLES_BY_MARK: Partial<Record<JsonMark['type'], string>> = {
  bold: 'BOLD',
  italic: 'ITALIC',
  underline: 'UNDERLINE',
  strike: 'STRIKETHROUGH',
  code: 'CODE',
};

function toStyle({ type, attrs }: JsonMark) {
  if (!attrs?.color) return STYLES_BY_MARK[type];
  return (type === 'highlight' ? DRAFT_BACKGROUND_COLOR_PREFIX : DRAFT_TEXT_COLOR_PREFIX) + attrs.color;
}

const plainContent = (text: string): RawContent => ({ blocks: [createRawBlock(text)], entityMap: {} });

/** The cell's stored value, or the given text in its place, as one paragraph with the cell's styles. */
export function getCellDocument({ value, textStyle = [] }: TableCell, text?: string): JsonContent {
  const rich = text === undefined ? parseCellContentString(value) : undefined;
  const { blocks, entityMap } = rich ?? plainContent(text ?? value ?? '');

  const content = blocks.flatMap((block, index) => {
    const whole = textStyle.map((style) => ({ style, offset: 0, length: block.text.length }));
    const runs = splitIntoMarkedRuns(
      { ...block, inlineStyleRanges: [...whole, ...block.inlineStyleRanges] },
      entityMap,
    );
    return [...createInlineNodes(index ? '\n' : ''), ...runs.flatMap((run) => createInlineNodes(run.text, run.marks))];
  });
  return { type: JsonNodeType.doc, content: [{ type: JsonNodeType.paragraph, content }] };
}

const getRuns = ({ content: [paragraph] }: JsonContent): Run[] =>
  (paragraph.content ?? []).map((node) => ({
    text: getTiptapNodeText(node),
    styles: node.marks?.flatMap((mark) => toStyle(mark) ?? []) ?? [],
    url: node.marks?.find(({ type }) => type === 'link')?.attrs?.href,
  }));

function toRawContent(runs: Run[]): RawContent {
  const { blocks, entityMap } = plainContent('');
  for (const { text, styles, url } of runs) {
    if (text === '\n') {
      blocks.push(createRawBlock());
      continue;
    }
    const block = blocks[blocks.length - 1];
    const place = { offset: block.text.length, length: text.length };
    block.text += text;
    block.inlineStyleRanges.push(...styles.map((style) => ({ ...place, style })));
    if (url) {
      const key = Object.keys(entityMap).length;
      entityMap[key] = { type: 'LINK', mutability: 'MUTABLE', data: { url } };
      block.entityRanges.push({ ...place, key });
    }
  }
  return { blocks, entityMap };
}

function withTextStyle({ textStyle: _old, ...cell }: TableCell, textStyle: string[]): TableCell {
  return textStyle.length > 0 ? { ...cell, textStyle } : cell;
}

/** The cell after an edit. Styles of the whole text become the cell's; only what is left needs rich text. */
export function withEditedDocument(cell: TableCell, document: JsonContent, settings: InputSettings): TableCell {
  const runs = getRuns(document);
  const text = runs.map((run) => run.text).join('');
  if (!text.trim()) return createNewCellData(cell, null, settings);
  if (isFormula(text)) return createNewCellData(cell, text, settings);

  const shared = runs.flatMap((run) => (run.text.trim() ? [run.styles] : [])).reduce((a, b) => intersection(a, b));
  const ownRuns = runs.map((run) => ({ ...run, styles: without(run.styles, ...shared) }));
  const isRich = ownRuns.some(({ styles, url }) => url || styles.length > 0) || isCellValueInDraftFormat(text);
  const value = isRich ? stringifyCellContent(toRawContent(ownRuns)) : text;
  return createNewCellData(withTextStyle(cell, shared), value, settings);
}

const getLeadingStyles = ({ value }: TableCell) =>
  parseCellContentString(value)?.blocks[0]?.inlineStyleRanges.flatMap(({ offset, style }) => (offset ? [] : [style])) ??
  [];

/** Rich text is judged by its first character. */
export const hasInlineStyle = (cell: TableCell, style: string) =>
  !!cell.textStyle?.includes(style) || getLeadingStyles(cell).includes(style);

/** Gives a cell a value without rich text. The styles of the first character become the cell's. */
export const withPlainValue = (cell: TableCell, value: string | null): TableCell =>
  withTextStyle({ ...cell, value }, [...new Set([...(cell.textStyle ?? []), ...getLeadingStyles(cell)])]);

const isColorStyle = (style: string) =>
  style.startsWith(DRAFT_TEXT_COLOR_PREFIX) || style.startsWith(DRAFT_BACKGROUND_COLOR_PREFIX);

function withoutStyles(cell: TableCell, isRemoved: (style: string) => boolean): TableCell {
  const rich = parseCellContentString(cell.value);
  const blocks = rich?.blocks.map((block) => ({
    ...block,
    inlineStyleRanges: block.inlineStyleRanges.filter(({ style }) => !isRemoved(style)),
  }));
  const value =
    rich && blocks && !isEqual(blocks, rich.blocks) ? stringifyCellContent({ ...rich, blocks }) : cell.value;
  return withTextStyle({ ...cell, value }, cell.textStyle?.filter((style) => !isRemoved(style)) ?? []);
}

export const removeTextStyle = (cell: TableCell, style: string) => withoutStyles(cell, (each) => each === style);

/** A colour takes the place of every other colour and highlight. Without a style they are only taken away. */
export function addTextStyle(cell: TableCell, style?: string): TableCell {
  const cleared = !style || isColorStyle(style) ? withoutStyles(cell, isColorStyle) : removeTextStyle(cell, style);
  return style ? withTextStyle(cleared, [...(cleared.textStyle ?? []), style]) : cleared;
}
