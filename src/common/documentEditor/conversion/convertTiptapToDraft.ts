import { type JsonContent, type JsonMark, JsonMarkType, type JsonNode, JsonNodeType } from '../jsonContent.ts';
import { createNodeKey } from '../nodeKeys.ts';
import type { RawBlock, RawBlockType, RawContent, RawEntity, RawInlineStyleRange } from '../rawContent.ts';
import { getTiptapNodeText } from '../richContentQueries.ts';
import { DRAFT_BACKGROUND_COLOR_PREFIX, DRAFT_TEXT_COLOR_PREFIX } from './convertDraftMarks.ts';
import { collapseRanges } from './textRanges.ts';

const PLAIN_STYLES = new Map<string, string>([
  [JsonMarkType.bold, 'BOLD'],
  [JsonMarkType.italic, 'ITALIC'],
  [JsonMarkType.underline, 'UNDERLINE'],
  [JsonMarkType.code, 'CODE'],
  [JsonMarkType.strike, 'STRIKETHROUGH'],
]);

const ITEM_TYPES = new Map<string, RawBlockType>([
  [JsonNodeType.bulletList, 'unordered-list-item'],
  [JsonNodeType.orderedList, 'ordered-list-item'],
  [JsonNodeType.taskList, 'checklist'],
]);

function convertMarkToStyle({ type, attrs }: JsonMark): string | undefined {
  const color = attrs?.color;
  if (type === JsonMarkType.textStyle) return color ? DRAFT_TEXT_COLOR_PREFIX + color : undefined;
  if (type !== JsonMarkType.highlight) return PLAIN_STYLES.get(type);
  return color ? DRAFT_BACKGROUND_COLOR_PREFIX + (color === 'darkgrey' ? 'dark-grey' : color) : 'HIGHLIGHT';
}

function convertMarkToEntity({ type, attrs }: JsonMark): RawEntity | undefined {
  if (type === JsonMarkType.link) return { type: 'LINK', mutability: 'MUTABLE', data: { url: attrs?.href } };
  if (type !== JsonMarkType.textMention) return undefined;
  return { type: 'mention', mutability: 'IMMUTABLE', data: { mention: { id: attrs?.userId } } };
}

function getGlobalData({ attrs }: JsonNode): RawBlock['data'] {
  return attrs?.textAlign === 'center' || attrs?.textAlign === 'right'
    ? { [`text-align-${attrs.textAlign}`]: true }
    : {};
}

function getOwnBlockType({ type, attrs }: JsonNode): RawBlockType | undefined {
  if (type === JsonNodeType.heading) return attrs?.level === 2 ? 'header-two' : 'header-one';
  if (type === JsonNodeType.smallText) return 'small-text';
  return type === JsonNodeType.codeBlock ? 'code-block' : undefined;
}

/** What the list items and quotes around a text make of its block. */
type Place = { type: RawBlockType; listLevel: number; data?: RawBlock['data'] };

function createBlock(node: JsonNode, place: Place, entities: RawEntity[]): RawBlock {
  const styles: RawInlineStyleRange[] = [];
  const entityRanges: RawBlock['entityRanges'] = [];
  let text = '';

  for (const child of node.content ?? []) {
    const piece = child.type === JsonNodeType.mention ? `@${child.attrs?.label ?? ''}` : getTiptapNodeText(child);
    const range = { offset: text.length, length: piece.length };
    text += piece;
    for (const mark of child.marks ?? []) {
      const style = convertMarkToStyle(mark);
      const entity = convertMarkToEntity(mark);
      if (style) styles.push({ ...range, style });
      if (entity) entityRanges.push({ ...range, key: entities.push(entity) - 1 });
    }
  }

  const type = getOwnBlockType(node) ?? place.type;
  return {
    key: createNodeKey(),
    text,
    type,
    depth: type === place.type ? Math.max(place.listLevel - 1, 0) : 0,
    inlineStyleRanges: collapseRanges(styles, ({ style }) => style),
    entityRanges,
    data: { ...getGlobalData(node), ...place.data },
  };
}

function getInnerPlace({ type, attrs }: JsonNode, place: Place): Place | undefined {
  const itemType = ITEM_TYPES.get(type);
  if (itemType) return { type: itemType, listLevel: place.listLevel + 1 };
  if (type === JsonNodeType.taskItem) return { ...place, data: { checked: !!attrs?.checked } };
  if (type === JsonNodeType.blockquote) return { type: 'blockquote', listLevel: 0 };
  return type === JsonNodeType.doc || type === JsonNodeType.listItem ? place : undefined;
}

/** Every text block becomes a block, so a list item or a quote of several paragraphs becomes several. */
export function convertTiptapToDraft(document: JsonContent): RawContent {
  const entities: RawEntity[] = [];
  function flatten(node: JsonNode, place: Place): RawBlock[] {
    const inner = getInnerPlace(node, place);
    return inner
      ? (node.content ?? []).flatMap((child) => flatten(child, inner))
      : [createBlock(node, place, entities)];
  }
  const blocks = flatten(document, { type: 'unstyled', listLevel: 0 });
  return { blocks, entityMap: Object.fromEntries(entities.entries()) };
}
