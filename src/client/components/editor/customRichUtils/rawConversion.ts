// Stored ranges count UTF-16 units, as all of the application does. The framework's raw form counts code points.
import { ContentState, convertFromRaw, convertToRaw, type RawDraftContentState } from 'draft-js';
import { convertTiptapToDraft } from '#common/documentEditor/conversion/convertTiptapToDraft.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isRawContent } from '#common/documentEditor/getEditorType.ts';
import type { RawBlock, RawContent } from '#common/documentEditor/rawContent.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { DEFAULT_INDENTATION } from '../textConstants.ts';

/** Gives each edge of the block's ranges another position. */
function moveRanges(block: RawBlock, move: (position: number) => number): RawBlock {
  const moveRange = <Range extends { offset: number; length: number }>(range: Range) => {
    const offset = move(range.offset);
    return { ...range, offset, length: move(range.offset + range.length) - offset };
  };
  const { inlineStyleRanges = [], entityRanges = [] } = block;
  return { ...block, inlineStyleRanges: inlineStyleRanges.map(moveRange), entityRanges: entityRanges.map(moveRange) };
}

const toPoints = (block: RawBlock) => moveRanges(block, (unit) => [...block.text.slice(0, unit)].length);
const toUnits = (block: RawBlock) => moveRanges(block, (point) => [...block.text].slice(0, point).join('').length);

const expandTabs = (text: string) => text.replaceAll('\t', DEFAULT_INDENTATION);

/** Tabs become spaces. */
const prepareEditorRawContent = ({ blocks, entityMap = {} }: RawContent): RawContent => ({
  entityMap,
  blocks: blocks.map((block) => ({
    ...moveRanges(block, (position) => expandTabs(block.text.slice(0, position)).length),
    text: expandTabs(block.text),
  })),
});

export function fromRawContent(raw: RawContent): ContentState {
  const { blocks, entityMap } = prepareEditorRawContent(raw);
  if (blocks.length === 0) return ContentState.createFromText('');
  return convertFromRaw({ blocks: blocks.map(toPoints), entityMap } as RawDraftContentState);
}

export function toRawContent(content: ContentState): RawContent {
  const { blocks, entityMap } = convertToRaw(content) as RawContent;
  return { blocks: blocks.map(toUnits), entityMap };
}

/** The framework drops a block whose key it has seen already. */
function isReadable(content: RawContent) {
  try {
    return fromRawContent(content).getBlockMap().size === content.blocks.length;
  } catch {
    return false;
  }
}

/** Takes a stored text of any kind. Anything but sound block content is read as the static text shows it. */
export function toBlockContent(stored: unknown): RawContent {
  const value = toPlainValue(stored);
  return isRawContent(value) && isReadable(value) ? value : convertTiptapToDraft(toTiptapContent(value));
}
