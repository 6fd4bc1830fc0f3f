import { omit, pickBy } from 'es-toolkit';
import { getCurrentTime } from '../../utils/timeUtil.ts';
import type { ContentKey, ElementContent, ElementId, LineEdge } from '../elementModel.ts';

/** The content keys whose values belong to each instance of a clone rather than to its original. */
export const CLONE_PROPERTIES = {
  autoHeight: true,
  maxHeight: true,
  minHeight: true,
  width: true,
  height: true,
  locked: true,
  clone: true,
  displayMode: true,
  showMedia: true,
} satisfies { [Key in ContentKey]?: true };

/** Whether the changes touch anything that all instances have in common. */
export const changesSharedContent = (changes: object = {}) =>
  Object.keys(changes).some((key) => !Object.hasOwn(CLONE_PROPERTIES, key));

const KEYS_NOT_COPIED: ContentKey[] = [
  'clone',
  'hasClones',
  'threadId',
  'published',
  'publicEditEnabled',
  'publishedFeedbackEnabled',
  'publishedPasswordProtected',
  'isTemplate',
  'templateLink',
  'templateExampleLink',
  'isPublicTemplate',
  'isPublicTemplateChild',
];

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
    ...omit(content, KEYS_NOT_COPIED),
    ...(linkTo && { linkTo: follow(linkTo) }),
    ...(start && { start: followEdge(start) }),
    ...(end && { end: followEdge(end) }),
    // A moment that has passed would ring at once.
    ...(Number(dueReminderTimestamp) <= getCurrentTime() && { dueReminderTimestamp: null }),
  };
}
