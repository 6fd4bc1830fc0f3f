import { pick } from 'es-toolkit';
import type { AdminElement } from '#common/api/adminApi.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import type { ElementStore, StoredElement } from '../elementStore/elementStore.ts';

const SUMMARY_LENGTH = 100;

function decodeReason(reason: string) {
  try {
    return decodeURI(reason);
  } catch {
    return reason;
  }
}

/** Staff see somebody's content only after giving a reason, which is kept. */
function logAccess({ db, query, user }: UserCall, targetId: string) {
  const reason = readText(query, 'reason');
  if (!reason) throw badRequest('A reason for access is required.');
  db.run('INSERT INTO staff_access_log VALUES (?, ?, ?, ?)', user._id, targetId, decodeReason(reason), Date.now());
}

export const getContentSummary = (element: StoredElement) =>
  getSearchableTexts(element).join(' ').trim().slice(0, SUMMARY_LENGTH);

const toAdminElement = (element: StoredElement): AdminElement => ({
  ...pick(element, ['_id', 'elementType', 'location', 'meta', 'acl']),
  contentSummary: getContentSummary(element),
});

/** The element, then what lies above it, nearest first. */
export function getPath(elements: ElementStore, id: string) {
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
  return path.length > 0 ? [...path, ...elements.getChildren(elementId)].map(toAdminElement) : [];
}
