import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { getTiptapNodeText } from '#common/documentEditor/richContentQueries.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { getLinkifyMatchesFromText } from '#common/utils/getLinksFromText.ts';

/** The colours are of the form "#2149c4". */
export type Run = { text: string; href?: string; color?: string; highlight?: string } & Partial<
  Record<'bold' | 'italic' | 'underline' | 'strike' | 'code' | 'isMention', boolean>
>;

/** A number counts the items of an ordered list. */
export type Marker = 'bullet' | 'open' | 'done' | number;

export type TextBlock = {
  type: 'text';
  runs: Run[];
  /** 1 for the title. */
  headingLevel?: number;
  align?: 'center' | 'right';
  /** The title of a list or a table, which is less than a heading. */
  isTitle?: boolean;
  isSmall?: boolean;
  /** A caption stays on the page of what stands above it. */
  isCaption?: boolean;
  isCode?: boolean;
  /** The language of the code. */
  language?: string;
  isQuote?: boolean;
  /** The number of lists around the block. Only the first block of an item has the marker. */
  depth?: number;
  marker?: Marker;
};

type ImageBlock = {
  type: 'picture';
  url: string;
  originalUrl: string;
  name: string;
  /** In pixels. The copy at `url` may be larger: drawings are stored as wide as they may be shown. */
  ownWidth?: number;
  /** SVG that is laid over the whole picture. */
  drawing?: string;
};

/** `paper` is the colour behind the strokes. */
type SketchBlock = { type: 'sketch'; svg: string; paper: string };

export type PictureBlock = ImageBlock | SketchBlock;

export type CellBlock = Pick<TextBlock, 'runs' | 'align'> & {
  /** The cell's text without its styles. */
  text: string;
  background?: string;
};

/** The widths count in proportion to each other. */
export type TableBlock = { type: 'table'; rows: CellBlock[][]; widths: number[] };

/** What every writer is given: a flat run of these. */
export type Block = TextBlock | PictureBlock | TableBlock;

/** What stands for a picture where none can be shown. */
export const toPictureText = (block: PictureBlock): TextBlock => ({
  type: 'text',
  runs: [
    block.type === 'sketch'
      ? { text: '(Sketch)', italic: true }
      : { text: `(Image: ${block.name})`, italic: true, href: block.originalUrl },
  ],
});

export const MAX_HEADING_LEVEL = 6;

/** The name under which readers of a document show it. */
export function getDocumentTitle([first]: Block[]) {
  return first?.type === 'text' && first.headingLevel === 1 ? getBlockText(first) : 'Untitled';
}

/** The colours of what was written without one. */
export const INK = { onLight: '#1b2536', onDark: '#ffffff' };

/** Links are stored as they were typed. A phone number would else be read as the port of a host "tel". */
const completeAddress = (address: string) =>
  /^(tel|sms):/i.test(address)
    ? address
    : (toLinkUrl(address) ?? address.replace(/^[^\s@/:]+@[^\s@/:]+$/, 'mailto:$&'));

export function toSafeLink(address: unknown) {
  const url = typeof address === 'string' ? URL.parse(completeAddress(address)) : null;
  return url && /^(https?|mailto|tel|sms):$/.test(url.protocol) ? url.href : undefined;
}

export const isHeading = (block?: Block) => block?.type === 'text' && !!block.headingLevel;

export const isCaption = (block?: Block) => block?.type === 'text' && !!block.isCaption;

export const getBlockText = ({ runs }: TextBlock) => runs.map(({ text }) => text).join('');

export const getMarkerText = (marker: Marker) =>
  typeof marker === 'number' ? `${marker}.` : { bullet: '-', open: '[ ]', done: '[x]' }[marker];

/** The marker's sign in print. */
export const getMarkerSymbol = (marker: Marker) =>
  typeof marker === 'number' ? `${marker}.` : { bullet: '•', open: '☐', done: '☑' }[marker];

/** The colours of a light board. They are maps, because the names come from stored content. */
const TEXT_COLORS = new Map(
  Object.entries({ blue: '#2149c4', green: '#2b7a3a', orange: '#a34e00', red: '#c41c37', grey: '#5f6672' }),
);
const HIGHLIGHTS = new Map(
  Object.entries({
    blue: '#cdf1ff',
    green: '#daf88d',
    orange: '#ffe4ce',
    pink: '#ffdef3',
    grey: '#e8e9eb',
    darkgrey: '#48505e',
  }),
);

/** An address that is only written out is a link too, as it is on the board. */
function splitAtAddresses(run: Run): Run[] {
  const pieces: Run[] = [];
  let end = 0;
  for (const { index, lastIndex, url } of getLinkifyMatchesFromText(run.text)) {
    const href = toSafeLink(url);
    if (!href) continue;
    pieces.push({ ...run, text: run.text.slice(end, index) }, { ...run, text: run.text.slice(index, lastIndex), href });
    end = lastIndex;
  }
  return [...pieces, { ...run, text: run.text.slice(end) }].filter(({ text }) => text);
}

function toRun(node: JsonNode): Run {
  const find = (type: string) => node.marks?.find((mark) => mark.type === type);
  const highlight = find('highlight')?.attrs?.color ?? undefined;
  return {
    text: String(node.type === JsonNodeType.mention ? (node.attrs?.label ?? '') : getTiptapNodeText(node)),
    href: toSafeLink(find('link')?.attrs?.href),
    color: highlight === 'darkgrey' ? '#ffffff' : TEXT_COLORS.get(find('textStyle')?.attrs?.color ?? ''),
    highlight: find('highlight') && (HIGHLIGHTS.get(highlight ?? '') ?? '#fff3a8'),
    bold: !!find('bold'),
    italic: !!find('italic'),
    underline: !!find('underline'),
    strike: !!find('strike'),
    code: !!find('code'),
    isMention: node.type === JsonNodeType.mention || !!find('textMention'),
  };
}

const toRuns = (nodes: JsonNode[]) =>
  nodes.map(toRun).flatMap((run) => (run.href || run.code ? [run] : splitAtAddresses(run)));

const readLook = ({ type, attrs }: JsonNode): Partial<TextBlock> => ({
  align: attrs?.textAlign === 'center' || attrs?.textAlign === 'right' ? attrs.textAlign : undefined,
  isSmall: type === JsonNodeType.smallText,
});

function getMarker(list: JsonNode, item: JsonNode, index: number): Marker {
  if (list.type === JsonNodeType.taskList) return item.attrs?.checked ? 'done' : 'open';
  return list.type === JsonNodeType.orderedList ? (Number(list.attrs?.start) || 1) + index : 'bullet';
}

export const asListItem = (blocks: TextBlock[], marker: Marker): TextBlock[] =>
  blocks.map((block, index) => ({ ...block, depth: (block.depth ?? 0) + 1, ...(index === 0 && { marker }) }));

function readNode(node: JsonNode, level: number): TextBlock[] {
  const children = node.content ?? [];
  const readAll = (nodes: JsonNode[] = []) => nodes.flatMap((child) => readNode(child, level));

  switch (node.type) {
    case JsonNodeType.doc:
      return readAll(children);
    case JsonNodeType.blockquote:
      return readAll(children).map((block) => ({ ...block, isQuote: true }));
    case JsonNodeType.bulletList:
    case JsonNodeType.orderedList:
    case JsonNodeType.taskList:
      return children.flatMap((item, index) => asListItem(readAll(item.content), getMarker(node, item, index)));
    case JsonNodeType.heading: {
      const headingLevel = Math.min(level + (node.attrs?.level === 2 ? 2 : 1), MAX_HEADING_LEVEL);
      return [{ type: 'text', runs: toRuns(children), headingLevel, ...readLook(node) }];
    }
    case JsonNodeType.codeBlock: {
      const language = /^[\w+#.-]+$/.exec(String(node.attrs?.language ?? ''))?.[0];
      return [{ type: 'text', runs: children.map(toRun), isCode: true, language }];
    }
    default:
      return [{ type: 'text', runs: toRuns(children), ...readLook(node) }];
  }
}

/** Stored rich text of either format. Its headings rank below `level`. */
export const readRichText = (stored: unknown, level: number) =>
  readNode(toTiptapContent(stored), level).filter((block) => block.marker !== undefined || getBlockText(block).trim());
