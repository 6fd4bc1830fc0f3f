import { omit, partition, sum } from 'es-toolkit';
import type { ServedElement } from '#common/api/elementsApi.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isBoard, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { readFields } from '../../http/input.ts';
import { JsonText } from '../../http/route.ts';
import type { CommentStore } from '../comments/commentStore.ts';
import { type ElementRow, parseElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { createReader, getVisibleAcl } from '../permissions/rights.ts';

/** Mentions of both text formats carry more about the named person than a guest may know. */
export function withoutMentionDetails(key: string, value: unknown) {
  const strip = (mention: unknown) => omit(readFields(mention), ['email', 'shareCount']);
  if (key === 'mention') return strip(value);
  const mark = readFields(value);
  return mark.type === 'textMention' ? { ...mark, attrs: strip(mark.attrs) } : value;
}

/** A field of a JSON text, with the comma that parts it from another. Within texts, quotation marks have a backslash. */
const MENTION_DETAIL = /,"(?:email|shareCount)":VALUE|"(?:email|shareCount)":VALUE,?/.source.replaceAll(
  'VALUE',
  /(?:"(?:[^"\\]|\\.){0,500}"|-?\d[\d.eE+-]{0,30}|null|true|false)/.source,
);

/** The same for JSON text, since many long texts can lie on one board. */
const withoutMentionDetailsIn = (json: string) =>
  ['"email":', '"shareCount":'].some((name) => json.includes(name)) && /mention/i.test(json)
    ? json.replace(new RegExp(MENTION_DETAIL, 'g'), '')
    : json;

/** In characters. A browser takes no text of more than 500 million, and neither does this process. */
const MAX_ELEMENTS_LENGTH = 200e6;
/** In characters. One board has less than half of it. */
const MAX_COMMENTS_LENGTH = 10e6;

/** A JSON text that is read once it has its place in the answer: all at once could fill the memory. */
type LateText = { length: number; read(): string | undefined };

/** From which length on texts are too long, so that all shorter ones find room together. */
function findTooLong(texts: Iterable<LateText>, room: number) {
  const lengths = Array.from(texts, ({ length }) => length);
  if (sum(lengths) <= room) return Infinity;
  let rest = room;
  return lengths
    .sort((a, b) => a - b)
    .find((length) => {
      rest -= length;
      return rest < 0;
    });
}

/** Joins JSON texts to one object. Those for which there is no room are shortened, or left out. */
function joinTexts(texts: Map<string, LateText>, room: number, shorten?: (id: string) => string | undefined) {
  const tooLong = findTooLong(texts.values(), room) ?? Infinity;
  const entries = Array.from(texts).flatMap(([id, { length, read }]) => {
    const shown = length < tooLong ? read() : shorten?.(id);
    return shown ? `${JSON.stringify(id)}:${shown}` : [];
  });
  return `{${entries.join(',')}}`;
}

const getLength = (row: ElementRow) => row.length ?? row.json.length;

/** Gathers the elements of one answer, each in the form in which the holder may see it. */
export function createElementAnswer(elements: ElementStore, holder: PermissionHolder) {
  const reader = createReader(elements, holder);
  const texts = new Map<ElementId, LateText>();
  const threadIds = new Set<ElementId>();

  function isReadable({ id, elementType, boardId, state }: ElementRow) {
    if (isBoard(elementType)) return reader.canRead(id);
    if (boardId === null) return false;
    return state === 'TRASHED' ? reader.canReadTrashed(id, boardId) : reader.canRead(boardId);
  }

  function getBoardJson(row: ElementRow) {
    if (!holder.links?.length) return row.json;
    const board = parseElement(row);
    return JSON.stringify({ ...board, acl: getVisibleAcl(reader, board) });
  }

  const getVisibleJson = (json: string) => (holder.userId ? json : withoutMentionDetailsIn(json));

  const put = (id: ElementId, length: number, read: () => string | undefined) =>
    void texts.set(id, { length, read: () => getVisibleJson(read() ?? '') });

  function add(row: ElementRow) {
    if (isCommentThread(row.elementType)) threadIds.add(row.id);
    put(row.id, getLength(row), () => (isBoard(row.elementType) ? getBoardJson(row) : row.json));
  }

  const getElementsJson = () =>
    joinTexts(texts, MAX_ELEMENTS_LENGTH, (id) => getVisibleJson(elements.getOutline(id) ?? ''));

  return {
    elements,
    reader,
    isReadable,
    isAvailable: (row: ElementRow) => row.state !== 'DELETED' && isReadable(row),
    has: (id: ElementId) => texts.has(id),

    /** Tests no right: that is up to the caller. */
    add,

    /** A clone shows its original to those who cannot read the original's board, but not where it lies. */
    addOriginal(row: ElementRow) {
      if (isReadable(row)) add(row);
      else put(row.id, getLength(row), () => elements.getWithoutPlace(row.id));
    },

    addSkeleton: (_id: ElementId) =>
      put(_id, 0, () => JSON.stringify({ _id, elementType: ElementType.SKELETON_ELEMENT_TYPE })),
    remove: (id: ElementId) => texts.delete(id),
    /** The given fields with the elements. */
    toBodyWith: (fields: object) => new JsonText(`{"elements":${getElementsJson()},${JSON.stringify(fields).slice(1)}`),
    getRecords: (): Record<ElementId, ServedElement> => JSON.parse(getElementsJson()),

    /** The body with the elements, and what has been said in their threads, beside the given fields. */
    toBody(comments: CommentStore, fields: object) {
      const found = [...threadIds].flatMap((id) => comments.getJsonOfThread(id, MAX_COMMENTS_LENGTH));
      const [removed, present] = partition(found, ({ json }) => json === null);
      const words = new Map(
        present.map(({ id, json }) => [id, { length: json?.length ?? 0, read: () => getVisibleJson(json ?? '') }]),
      );
      const rest = JSON.stringify({
        ...fields,
        removedCommentIds: removed.map(({ id }) => id),
        elementCount: texts.size,
        ids: [...texts.keys()],
      });
      const commentsJson = joinTexts(words, MAX_COMMENTS_LENGTH);
      return new JsonText(`{"elements":${getElementsJson()},"comments":${commentsJson},${rest.slice(1)}`);
    },
  };
}

export type ElementAnswer = ReturnType<typeof createElementAnswer>;
