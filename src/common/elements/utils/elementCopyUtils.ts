import { omit, pickBy } from 'es-toolkit';
import { withoutIconSearch } from '../../icons/iconUtils.ts';
import { createKeyIndex } from '../../utils/collectionUtils.ts';
import { getCurrentTime } from '../../utils/timeUtil.ts';
import { getKeysWith } from '../contentFields.ts';
import type { ElementContent, ElementId, LineEdge } from '../elementModel.ts';

/** The content keys whose values belong to each instance of a clone rather than to its original. */
export const CLONE_PROPERTIES = createKeyIndex(getKeysWith('isPerClone', true));

/** Whether the changes touch anything that all instances have in common. */
export const changesSharedContent = (changes: object = {}) =>
  Object.keys(changes).some((key) => !Object.hasOwn(CLONE_PROPERTIES, key));

const KEYS_NOT_COPIED = getKeysWith('isLeftByCopies', true);

/** Everything but the instance's own values must go: what a clone keeps would hide the original's for good. */
export const toCloneContent = (content: ElementContent | undefined, originalId: ElementId): ElementContent => ({
  ...pickBy(content ?? {}, (_value, key) => Object.hasOwn(CLONE_PROPERTIES, key)),
  linkTo: originalId,
});

/** The content of a copy. Links and line ends that point at another copied element point at its copy. */
export function toDuplicateContent(
  content: ElementContent,
  copyIds: Pick<ReadonlyMap<ElementId, ElementId>, 'get'>,
): ElementContent {
  const follow = (id: ElementId) => copyIds.get(id) ?? id;
  const followEdge = (edge: LineEdge) => (edge.elementId ? { ...edge, elementId: follow(edge.elementId) } : edge);
  const { linkTo, start, end, dueReminderTimestamp } = content;

  return {
    ...omit(withoutIconSearch(content), KEYS_NOT_COPIED),
    ...(linkTo && { linkTo: follow(linkTo) }),
    ...(start && { start: followEdge(start) }),
    ...(end && { end: followEdge(end) }),
    // A moment that has passed would ring at once.
    ...(Number(dueReminderTimestamp) <= getCurrentTime() && { dueReminderTimestamp: null }),
  };
}
