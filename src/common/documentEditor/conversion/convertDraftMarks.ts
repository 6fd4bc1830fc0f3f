import { shallowEqual } from '../../utils/equality.ts';
import { type JsonMark, JsonMarkType } from '../jsonContent.ts';
import { createNodeKey } from '../nodeKeys.ts';
import type { RawBlock, RawContent, RawEntity } from '../rawContent.ts';
import { cutAtRanges } from './textRanges.ts';

export const DRAFT_TEXT_COLOR_PREFIX = 'TEXT-';
export const DRAFT_BACKGROUND_COLOR_PREFIX = 'BG-';

const STANDARD_STYLES = new Map<string, JsonMark>([
  ['BOLD', { type: JsonMarkType.bold }],
  ['ITALIC', { type: JsonMarkType.italic }],
  ['UNDERLINE', { type: JsonMarkType.underline }],
  ['CODE', { type: JsonMarkType.code }],
  ['STRIKETHROUGH', { type: JsonMarkType.strike }],
  ['HIGHLIGHT', { type: JsonMarkType.highlight, attrs: { color: 'green' } }],
]);

export function convertDraftInlineStyleToTiptapMark(style: string): JsonMark | undefined {
  if (style.startsWith(DRAFT_TEXT_COLOR_PREFIX)) {
    return { type: JsonMarkType.textStyle, attrs: { color: style.slice(DRAFT_TEXT_COLOR_PREFIX.length) } };
  }
  if (style.startsWith(DRAFT_BACKGROUND_COLOR_PREFIX)) {
    const color = style.slice(DRAFT_BACKGROUND_COLOR_PREFIX.length).replace('-', '');
    return { type: JsonMarkType.highlight, attrs: { color } };
  }
  return STANDARD_STYLES.get(style);
}

function convertEntityToMark(entity: RawEntity | undefined): JsonMark | undefined {
  const type = entity?.type?.toLowerCase();
  const href = entity?.data?.url;
  const userId = (entity?.data?.mention as { id?: string } | undefined)?.id;

  if (type === 'link' && typeof href === 'string') {
    const attrs = { href, target: '_blank', rel: 'noopener noreferrer nofollow', class: null };
    return { type: JsonMarkType.link, attrs };
  }
  if (type === 'mention' && userId)
    return { type: JsonMarkType.textMention, attrs: { mentionKey: createNodeKey(), userId } };
  return undefined;
}

const getMarkGroup = ({ type }: JsonMark) => (type === JsonMarkType.highlight ? JsonMarkType.textStyle : type);

/** A mention bears no other mark, and a run has a colour or a highlight, not both: the later one wins. */
function withoutClashes(marks: JsonMark[]): JsonMark[] {
  const mention = marks.find(({ type }) => type === JsonMarkType.textMention);
  return mention ? [mention] : [...new Map(marks.map((mark) => [getMarkGroup(mark), mark])).values()];
}

/** The block's text, cut wherever its marks change. */
export function splitIntoMarkedRuns(block: RawBlock, entityMap: RawContent['entityMap']) {
  const { text, inlineStyleRanges = [], entityRanges = [] } = block;
  const ranges = [
    ...inlineStyleRanges.map((range) => ({ ...range, mark: convertDraftInlineStyleToTiptapMark(range.style) })),
    ...entityRanges.map((range) => ({ ...range, mark: convertEntityToMark(entityMap[range.key]) })),
  ];

  const runs: { text: string; marks: JsonMark[] }[] = [];
  for (const { text: piece, covering } of cutAtRanges(text, ranges)) {
    const marks = withoutClashes(covering.flatMap(({ mark }) => mark ?? []));
    const last = runs.at(-1);
    if (last && shallowEqual(last.marks, marks)) last.text += piece;
    else runs.push({ text: piece, marks });
  }
  return runs;
}
