import { isRawContent, isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { getEditorJsonText, reduceImTiptapContent } from '#common/documentEditor/richContentQueries.ts';
import type { MatchRange } from '#common/utils/getTextParts.ts';
import { propIn } from '#common/utils/immutableHelper.ts';

const MAX_QUOTE_LENGTH = 300;

export const quote = (text: unknown) => getEditorJsonText(text).slice(0, MAX_QUOTE_LENGTH);

export function quoteWithMentions(stored: unknown) {
  const mentionRanges: MatchRange[] = [];
  if (isTiptapContent(stored)) {
    const whole = getEditorJsonText(stored);
    reduceImTiptapContent(
      stored,
      (end, { text = '', marks = [] }) => {
        const offset = whole.indexOf(text, end);
        const isMention = marks.some(({ type }) => type === 'textMention');
        if (offset < 0) return end;
        if (isMention && offset < MAX_QUOTE_LENGTH) mentionRanges.push({ offset, length: text.length });
        return offset + text.length;
      },
      0,
    );
  }
  return { text: quote(stored), mentionRanges };
}

/** One id for each mention. The pieces of a partly styled mention share their key. */
function getMentionedIds(text: unknown): unknown[] {
  if (isRawContent(text))
    return Object.values(text.entityMap ?? {}).map((entity) => propIn(['data', 'mention', 'id'], entity));
  if (!isTiptapContent(text)) return [];

  const byKey = new Map<unknown, unknown>();
  reduceImTiptapContent(
    text,
    (_, { marks = [] }) => {
      for (const mark of marks.filter(({ type }) => type === 'textMention')) {
        byKey.set(propIn(['attrs', 'mentionKey'], mark) ?? mark, propIn(['attrs', 'userId'], mark));
      }
      return undefined;
    },
    undefined,
  );
  return [...byKey.values()];
}

/** Who is named more often than before. A text is saved again and again while it is written. */
export function getNewlyMentionedIds(before: unknown, after: unknown) {
  const [former, present] = [getMentionedIds(before), getMentionedIds(after)];
  const count = (ids: unknown[], id: string) => ids.filter((each) => each === id).length;
  return [...new Set(present)]
    .filter((id) => typeof id === 'string')
    .filter((id) => count(present, id) > count(former, id));
}
