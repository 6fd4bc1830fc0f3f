import { omit, partition, pickBy, sum } from 'es-toolkit';
import type { ServedElement } from '#common/api/elementsApi.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isBoard, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { readFields } from '../../http/input.ts';
import { JsonText } from '../../http/route.ts';
import type { CommentStore } from '../comments/commentStore.ts';
import { type ElementRow, type ElementStore, parseElement, type StoredElement } from '../elementStore/elementStore.ts';
import { createReader, getVisibleAcl } from '../permissions/rights.ts';

/** Mentions of both text formats carry more about the named person than a guest may know. */
export function withoutMentionDetails(key: string, value: unknown) {
  const strip = (mention: unknown) => omit(readFields(mention), ['email', 'shareCount']);
  if (key === 'mention') return strip(value);
  const mark = readFields(value);
  return mark.type === 'textMention' ? { ...mark, attrs: strip(mark.attrs) } : value;
}

/** In characters. A browser takes no text of more than 500 million, and neither does this process. */
const MAX_ELEMENTS_LENGTH = 200e6;
/** In characters. One board has less than half of it. */
const MAX_COMMENTS_LENGTH = 10e6;
/** In characters, of one field of an element. */
const LONG_FIELD = 10_000;

/** From which length on texts are too long, so that all shorter ones find room together. */
function findTooLong(texts: Iterable<string>, room: number) {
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
function joinTexts(texts: Map<string, string>, room: number, shorten?: (text: string) => string) {
  const tooLong = findTooLong(texts.values(), room) ?? Infinity;
  const entries = Array.from(texts).flatMap(([id, text]) => {
    const shown = text.length < tooLong ? text : shorten?.(text);
    return shown ? `${JSON.stringify(id)}:${shown}` : [];
  });
  return `{${entries.join(',')}}`;
}

/** What remains can be seen on its board, and deleted there. */
function withoutLongFields(json: string) {
  const element: StoredElement = JSON.parse(json);
  const isShort = (value: unknown) => JSON.stringify(value).length < LONG_FIELD;
  return JSON.stringify({ ...element, content: pickBy(element.content ?? {}, isShort) });
}

/** Gathers the elements of one answer, each in the form in which the holder may see it. */
export function createElementAnswer(elements: ElementStore, holder: PermissionHolder) {
  const reader = createReader(elements, holder);
  const jsonById = new Map<ElementId, string>();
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

  function getVisibleJson(json: string) {
    const needsCleaning = !holder.userId && /mention/i.test(json);
    return needsCleaning ? JSON.stringify(JSON.parse(json), withoutMentionDetails) : json;
  }

  const put = (id: ElementId, json: string) => void jsonById.set(id, getVisibleJson(json));

  function add(row: ElementRow) {
    if (isCommentThread(row.elementType)) threadIds.add(row.id);
    put(row.id, isBoard(row.elementType) ? getBoardJson(row) : row.json);
  }

  const getElementsJson = () => joinTexts(jsonById, MAX_ELEMENTS_LENGTH, withoutLongFields);

  return {
    elements,
    reader,
    isReadable,
    isAvailable: (row: ElementRow) => row.state !== 'DELETED' && isReadable(row),
    has: (id: ElementId) => jsonById.has(id),

    /** Tests no right: that is up to the caller. */
    add,

    /** A clone shows its original to those who cannot read the original's board, but not where it lies. */
    addOriginal(row: ElementRow) {
      if (isReadable(row)) add(row);
      else put(row.id, JSON.stringify(omit(parseElement(row), ['location', 'acl'])));
    },

    addSkeleton: (_id: ElementId) => put(_id, JSON.stringify({ _id, elementType: ElementType.SKELETON_ELEMENT_TYPE })),
    remove: (id: ElementId) => jsonById.delete(id),
    getRecords: (): Record<ElementId, ServedElement> => JSON.parse(getElementsJson()),

    /** The body with the elements, and what has been said in their threads, beside the given fields. */
    toBody(comments: CommentStore, fields: object) {
      const found = [...threadIds].flatMap((id) => comments.getJsonOfThread(id, MAX_COMMENTS_LENGTH));
      const [removed, present] = partition(found, ({ json }) => json === null);
      const texts = new Map(present.map(({ id, json }) => [id, getVisibleJson(json ?? '')]));
      const rest = JSON.stringify({
        ...fields,
        removedCommentIds: removed.map(({ id }) => id),
        elementCount: jsonById.size,
        ids: [...jsonById.keys()],
      });
      const commentsJson = joinTexts(texts, MAX_COMMENTS_LENGTH);
      return new JsonText(`{"elements":${getElementsJson()},"comments":${commentsJson},${rest.slice(1)}`);
    },
  };
}

export type ElementAnswer = ReturnType<typeof createElementAnswer>;
