// Block content in the shape that the merge works on. Nothing is lost on the way there and back.
import { isEqualJson } from '../../utils/equality.ts';
import { collapseRanges, cutAtRanges } from '../conversion/textRanges.ts';
import type { JsonContent } from '../jsonContent.ts';
import { createRawBlock, type RawBlock, type RawContent, type RawEntity } from '../rawContent.ts';

const DATA_PREFIX = 'data-';
const ENTITY_MARK = 'entity';

/** Marks and attributes bear the names of the blocks' own styles and data, which the node format does not know. */
type BlockNode = {
  type: 'paragraph';
  attrs?: Record<string, unknown>;
  content?: { type: 'text'; text?: string; marks?: BlockMark[] }[];
};
type BlockMark = { type: string; attrs?: RawEntity };

function toNode(block: RawBlock, entityMap: RawContent['entityMap']): BlockNode {
  const { key, text, type, depth, data = {}, inlineStyleRanges = [], entityRanges = [] } = block;
  const ranges = [
    ...inlineStyleRanges.map((range) => ({ ...range, mark: { type: range.style } as BlockMark })),
    ...entityRanges.map((range) => ({ ...range, mark: { type: ENTITY_MARK, attrs: entityMap[range.key] } })),
  ];
  const content = cutAtRanges(text, ranges).map(({ text, covering }) => {
    const marks = covering.map(({ mark }) => mark).sort((a, b) => (a.type < b.type ? -1 : 1));
    return { type: 'text' as const, text, ...(marks.length > 0 && { marks }) };
  });
  const dataAttrs = Object.entries(data).map(([name, value]) => [DATA_PREFIX + name, value]);
  return {
    type: 'paragraph',
    attrs: { key, blockType: type, depth: depth ?? 0, ...Object.fromEntries(dataAttrs) },
    ...(content.length > 0 && { content }),
  };
}

export const toMergeNodes = ({ blocks, entityMap = {} }: RawContent) =>
  ({ type: 'doc', content: blocks.map((block) => toNode(block, entityMap)) }) as JsonContent;

function readData(attrs: Record<string, unknown>): RawBlock['data'] {
  const own = Object.entries(attrs).filter(([name]) => name.startsWith(DATA_PREFIX));
  return Object.fromEntries(own.map(([name, value]) => [name.slice(DATA_PREFIX.length), value]));
}

export function fromMergeNodes({ content }: JsonContent): RawContent {
  const entities: RawEntity[] = [];
  const keys = new Set<string>();
  /** Whether the last character so far bears the last entity, which then goes on. */
  let isOpen = false;

  function takeEntity(marks: BlockMark[]) {
    const entity = marks.find(({ type }) => type === ENTITY_MARK)?.attrs;
    if (entity && !(isOpen && isEqualJson(entities.at(-1), entity))) entities.push(entity);
    isOpen = !!entity;
    return entity ? [entities.length - 1] : [];
  }

  function toBlock({ attrs = {}, content: runs = [] }: BlockNode): RawBlock {
    let text = '';
    const styles: RawBlock['inlineStyleRanges'] = [];
    const entityRanges: RawBlock['entityRanges'] = [];
    for (const { text: piece = '', marks = [] } of runs) {
      const range = { offset: text.length, length: piece.length };
      text += piece;
      for (const { type } of marks) if (type !== ENTITY_MARK) styles.push({ ...range, style: type });
      for (const key of takeEntity(marks)) entityRanges.push({ ...range, key });
    }
    // A missing or repeated key grows by the number of keys so far: a random one would differ between windows.
    let key = String(attrs.key ?? '');
    while (!key || keys.has(key)) key += keys.size;
    keys.add(key);
    return {
      ...createRawBlock(text),
      key,
      type: (attrs.blockType ?? 'unstyled') as RawBlock['type'],
      depth: Number(attrs.depth ?? 0),
      inlineStyleRanges: collapseRanges(styles, ({ style }) => style),
      entityRanges: collapseRanges(entityRanges, ({ key }) => key),
      data: readData(attrs),
    };
  }

  const blocks = (content as BlockNode[]).map(toBlock);
  return { blocks, entityMap: Object.fromEntries(entities.entries()) };
}
