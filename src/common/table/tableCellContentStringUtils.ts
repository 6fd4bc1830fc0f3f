import type { RawContent } from '../documentEditor/rawContent.ts';

export const CELL_DRAFT_JS_PREFIX = '@@qv-draft-js:';

export const isCellValueInDraftFormat = (value: string | null) => !!value?.startsWith(CELL_DRAFT_JS_PREFIX);

export const stringifyCellContent = (content: RawContent) => CELL_DRAFT_JS_PREFIX + JSON.stringify(content);

/** The rich text of a value; nothing for any other value, and for one that only looks like rich text. */
export function parseCellContentString(value: string | null): RawContent | undefined {
  if (!value || !isCellValueInDraftFormat(value)) return undefined;
  try {
    const { blocks, entityMap }: RawContent = JSON.parse(value.slice(CELL_DRAFT_JS_PREFIX.length));
    return {
      blocks: blocks.map((block) => ({
        ...block,
        text: block.text.toString(),
        inlineStyleRanges: (block.inlineStyleRanges ?? []).filter(({ style }) => typeof style === 'string'),
        entityRanges: (block.entityRanges ?? []).filter(Boolean),
      })),
      entityMap: entityMap ?? {},
    };
  } catch {
    return undefined;
  }
}

export function getRawTextFromCellContentString(value: string | null): string {
  const lines = parseCellContentString(value)?.blocks.map(({ text }) => text);
  return lines?.join('\n') ?? value ?? '';
}
