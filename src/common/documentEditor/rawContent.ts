import { createNodeKey } from './nodeKeys.ts';

/** Offsets and lengths count UTF-16 units of the block's text. */
type RawRange = { offset: number; length: number };

export type RawInlineStyleRange = RawRange & { style: string };
/** `key` names an entry of the content's `entityMap`. */
type RawEntityRange = RawRange & { key: number };

export type RawBlockType =
  | 'unstyled'
  | 'header-one'
  | 'header-two'
  | 'blockquote'
  | 'code-block'
  | 'unordered-list-item'
  | 'ordered-list-item'
  | 'checklist'
  | 'small-text';

export type RawBlock = {
  key: string;
  /** May hold line feeds. */
  text: string;
  type: RawBlockType;
  depth: number;
  inlineStyleRanges: RawInlineStyleRange[];
  entityRanges: RawEntityRange[];
  data: Record<string, unknown>;
};

export type RawEntity = {
  type: 'LINK' | 'CLIP' | 'mention';
  mutability: 'MUTABLE' | 'IMMUTABLE' | 'SEGMENTED';
  data: Record<string, unknown>;
};

/** Stored rich text in the block format. */
export type RawContent = { blocks: RawBlock[]; entityMap: Record<string, RawEntity> };

export const createRawBlock = (text = ''): RawBlock => ({
  key: createNodeKey(),
  text,
  type: 'unstyled',
  depth: 0,
  inlineStyleRanges: [],
  entityRanges: [],
  data: {},
});
