import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { getTiptapNodeText } from '#common/documentEditor/richContentQueries.ts';

export type Run = { text: string; href?: string } & Partial<
  Record<'bold' | 'italic' | 'underline' | 'strike' | 'code', boolean>
>;

/** A number counts the items of an ordered list. */
export type Marker = 'bullet' | 'open' | 'done' | number;

export type TextBlock = {
  type: 'text';
  runs: Run[];
  /** 1 for the title. */
  headingLevel?: number;
  isCode?: boolean;
  isQuote?: boolean;
  /** The number of lists around it. Only the first block of an item has the marker. */
  depth?: number;
  marker?: Marker;
};

type ImageBlock = { type: 'picture'; url: string; originalUrl: string };

/** `paper` is the colour behind the strokes. */
type SketchBlock = { type: 'sketch'; svg: string; paper: string };

export type PictureBlock = ImageBlock | SketchBlock;

/** What every writer is given: a flat run of these. */
export type Block = TextBlock | PictureBlock | { type: 'table'; rows: string[][] };

/** What stands for a picture where none can be shown. */
export const toPictureText = (block: PictureBlock): TextBlock => ({
  type: 'text',
  runs: [
    block.type === 'sketch' ? { text: '(Sketch)', italic: true } : { text: block.originalUrl, href: block.originalUrl },
  ],
});

export const MAX_HEADING_LEVEL = 6;

export function toSafeLink(address: unknown) {
  const url = typeof address === 'string' ? URL.parse(address) : null;
  return url && /^(https?|mailto):$/.test(url.protocol) ? url.href : undefined;
}

export const getBlockText = ({ runs }: TextBlock) => runs.map(({ text }) => text).join('');

export const getMarkerText = (marker: Marker) =>
  typeof marker === 'number' ? `${marker}.` : { bullet: '-', open: '[ ]', done: '[x]' }[marker];

function toRun(node: JsonNode): Run {
  const find = (type: string) => node.marks?.find((mark) => mark.type === type);
  return {
    text: String(node.type === JsonNodeType.mention ? (node.attrs?.label ?? '') : getTiptapNodeText(node)),
    href: toSafeLink(find('link')?.attrs?.href),
    bold: !!find('bold'),
    italic: !!find('italic'),
    underline: !!find('underline'),
    strike: !!find('strike'),
    code: !!find('code'),
  };
}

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
      return [{ type: 'text', runs: children.map(toRun), headingLevel }];
    }
    default:
      return [{ type: 'text', runs: children.map(toRun), isCode: node.type === JsonNodeType.codeBlock }];
  }
}

/** Stored rich text of either format. Its headings rank below `level`. */
export const readRichText = (stored: unknown, level: number) =>
  readNode(toTiptapContent(stored), level).filter((block) => block.marker !== undefined || getBlockText(block).trim());
