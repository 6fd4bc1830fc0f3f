import { isRawContent, isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { getEditorJsonText, reduceImTiptapContent } from '#common/documentEditor/richContentQueries.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import type { MatchRange } from '#common/utils/getTextParts.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { cutText } from '#common/utils/stringUtil.ts';

const MAX_QUOTE_LENGTH = 300;

export const quote = (text: unknown) => cutText(getEditorJsonText(text), MAX_QUOTE_LENGTH).trimEnd();

/** A title can be as long as any text, and goes into each mail and notification about its element. */
export function quoteTitle(element: MaybeElement) {
  const title = getTitle(element);
  return title ? cutText(String(title), MAX_QUOTE_LENGTH) : undefined;
}

type Piece = { text: string; isMention: boolean };

/** The ranges of a block count code points. */
const getBlockPieces = ({ blocks, entityMap }: RawContent) =>
  blocks.flatMap(({ text = '', entityRanges = [] }): Piece[] => {
    const characters = [...text];
    const mentions = entityRanges.filter(({ key }) => propIn([String(key), 'data', 'mention'], entityMap));
    let end = 0;
    const take = (to: number, isMention: boolean) => {
      const start = end;
      // The ranges are stored as clients send them: they may lead back again and again.
      end = Math.max(start, to);
      return { text: characters.slice(start, end).join(''), isMention };
    };
    const pieces = mentions.flatMap(({ offset, length }) => [take(offset, false), take(offset + length, true)]);
    return [...pieces, take(characters.length, false)];
  });

function getPieces(stored: unknown): Piece[] {
  if (isRawContent(stored)) return getBlockPieces(stored);
  const pieces: Piece[] = [];
  if (!isTiptapContent(stored)) return pieces;
  reduceImTiptapContent(
    stored,
    (_, { text = '', marks = [] }) =>
      pieces.push({ text, isMention: marks.some(({ type }) => type === 'textMention') }),
    0,
  );
  return pieces;
}

export function quoteWithMentions(stored: unknown) {
  // Whatever begins within the quote can be told from this.
  const beginning = getEditorJsonText(stored).slice(0, 2 * MAX_QUOTE_LENGTH);
  const mentionRanges: MatchRange[] = [];
  let end = 0;
  for (const { text, isMention } of getPieces(stored)) {
    if (end >= MAX_QUOTE_LENGTH) break;
    const offset = beginning.indexOf(text.slice(0, MAX_QUOTE_LENGTH), end);
    if (!text || offset < 0) continue;
    if (isMention && offset < MAX_QUOTE_LENGTH) mentionRanges.push({ offset, length: text.length });
    end = offset + text.length;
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

export const isNamedIn = (text: unknown, userId: string) => getMentionedIds(text).includes(userId);

/** Who is named more often than before. A text is saved again and again while it is written. */
export function getNewlyMentionedIds(before: unknown, after: unknown): string[] {
  const [former, present] = [before, after].map((text) => Map.groupBy(getMentionedIds(text), (id) => id));
  const isNew = (id: unknown) => (present.get(id)?.length ?? 0) > (former.get(id)?.length ?? 0);
  return [...present.keys()].filter((id) => typeof id === 'string').filter(isNew);
}
