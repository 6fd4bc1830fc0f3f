import { omit } from 'es-toolkit';
import type { ServedElement } from '#common/api/elementsApi.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isBoard, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { readFields } from '../../http/input.ts';
import { JsonText } from '../../http/route.ts';
import { type ElementRow, type ElementStore, parseElement } from '../elementStore/elementStore.ts';
import { createReader, getVisibleAcl } from '../permissions/rights.ts';

/** Mentions of both text formats carry more about the named person than a guest may know. */
export function withoutMentionDetails(key: string, value: unknown) {
  const strip = (mention: unknown) => omit(readFields(mention), ['email', 'shareCount']);
  if (key === 'mention') return strip(value);
  const mark = readFields(value);
  return mark.type === 'textMention' ? { ...mark, attrs: strip(mark.attrs) } : value;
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

  function put(id: ElementId, json: string) {
    const needsCleaning = !holder.userId && /mention/i.test(json);
    jsonById.set(id, needsCleaning ? JSON.stringify(JSON.parse(json), withoutMentionDetails) : json);
  }

  function add(row: ElementRow) {
    if (isCommentThread(row.elementType)) threadIds.add(row.id);
    put(row.id, isBoard(row.elementType) ? getBoardJson(row) : row.json);
  }

  const getElementsJson = () => `{${Array.from(jsonById, ([id, json]) => `${JSON.stringify(id)}:${json}`).join(',')}}`;

  return {
    elements,
    reader,
    isReadable,
    isAvailable: (row: ElementRow) => row.state !== 'DELETED' && isReadable(row),
    getThreadIds: () => [...threadIds],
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

    /** The body with `elements`, `elementCount` and `ids` beside the given fields. */
    toBody(fields: object) {
      const rest = JSON.stringify({ ...fields, elementCount: jsonById.size, ids: [...jsonById.keys()] });
      return new JsonText(`{"elements":${getElementsJson()},${rest.slice(1)}`);
    },
  };
}

export type ElementAnswer = ReturnType<typeof createElementAnswer>;
