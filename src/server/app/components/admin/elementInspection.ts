/*
 * Turns stored elements into the form that staff see, and finds the owner of an element and the
 * chain of parents above it. The content itself is left out: a short summary and a flag for
 * missing files stand in for it. The graph of an element joins its chain of parents with all its
 * children, and logs the access first.
 */
import { pick } from 'es-toolkit';
import type { AdminElement, AdminElements } from '#common/api/adminApi.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import type { UserCall } from '../../http/route.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getFileIds } from '../storage/fileUse.ts';
import { logAccess } from './accessLog.ts';

const SUMMARY_LENGTH = 100;

export const getContentSummary = (element: StoredElement) =>
  cutText(getSearchableTexts(element).join(' ').trim(), SUMMARY_LENGTH);

/**
 * The file ids are picked out of the content's JSON, wherever in it they occur. One id that the
 * storage does not have sets the flag, and an element without files never gets it.
 */
const toAdminElement = ({ storage }: UserCall, element: StoredElement): AdminElement => ({
  ...pick(element, ['_id', 'elementType', 'location', 'meta', 'acl']),
  contentSummary: getContentSummary(element),
  isFileGone: getFileIds(JSON.stringify(element.content ?? {})).some((id) => !storage.get(id)),
});

export const toAdminElements = (call: UserCall, elements: StoredElement[]): AdminElements =>
  Object.fromEntries(elements.map((element) => [element._id, toAdminElement(call, element)]));

/** The owner of the element's board. What has lost its board is its creator's. */
export const findOwnerId = (elements: ElementStore, { _id, meta }: StoredElement) =>
  getOwnerId(elements, _id) ?? meta?.creator;

/** The element, then what lies above it, nearest first. */
export function getPath(elements: ElementStore, id: string) {
  // The map keeps the order of the walk and also ends it if the parents form a loop. A parent that
  // does not exist ends it too, and an unknown id gives an empty path.
  const path = new Map<string, StoredElement>();
  let element = elements.get(id);
  while (element && !path.has(element._id)) {
    path.set(element._id, element);
    element = element.location && elements.get(getBoardIdFromTrashId(element.location.parentId));
  }
  return [...path.values()];
}

export function getGraph(call: UserCall): AdminElement[] {
  const {
    elements,
    params: { elementId = '' },
  } = call;
  logAccess(call, elementId);
  const path = getPath(elements, elementId);
  // An unknown id gives an empty list, even if some elements still name it as their parent.
  const members = path.length > 0 ? [...path, ...elements.getAllChildren(elementId)] : [];
  return members.map((element) => toAdminElement(call, element));
}
