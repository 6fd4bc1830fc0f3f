// What others have done since a step, as far as this window has heard of it. The service, which has all of it in its order,
// asks the same questions once more.
import type { List } from 'immutable';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId, ImQVElementMap } from '#common/elements/elementModel.ts';
import { describeEdits, type Edit } from '#common/elements/utils/describeEdits.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';

type HeardEdit = Edit & { userId?: string; order: number; crossedSteps?: readonly number[] };
export type HeardEdits = List<HeardEdit>;

const MAX_HEARD = 2000;

/** What has been heard up to here does not count as later than a step that is made now. */
export const getHeardOrder = (heard: HeardEdits) => heard.last()?.order ?? 0;

export function hear(heard: HeardEdits, action: AppAction): HeardEdits {
  const { remote, user, crossedSteps } = action;
  const order = getHeardOrder(heard) + 1;
  // What the service has done by itself, like the small copies of a picture, names nobody.
  const edits =
    remote && user ? describeEdits(action).map((edit) => ({ ...edit, userId: user._id, order, crossedSteps })) : [];
  return edits.length > 0 ? heard.push(...edits).takeLast(MAX_HEARD) : heard;
}

/** What others have done since a step, which was made when so much had been heard. */
export const getEditsSince = (heard: HeardEdits, step: number, order: number): HeardEdits =>
  heard.filter((edit) => edit.order > order && !edit.crossedSteps?.includes(step));

/** The fields that other windows have written into the element. What the service adds by itself is nobody's. */
export const getWrittenFields = (edits: HeardEdits, id: ElementId): ReadonlySet<string> =>
  new Set(edits.filter((edit) => edit.id === id && edit.userId).flatMap(({ fields }) => fields));

/** By element, who has put something into it, or into what lies in it. */
export function getWorkers(edits: HeardEdits, elements: ImQVElementMap) {
  const workers = new Map<ElementId, Set<string | undefined>>();
  for (const { id, userId, isWork } of edits) {
    for (const pathId of isWork ? getElementPathIds(elements, id) : [])
      workers.set(pathId, (workers.get(pathId) ?? new Set()).add(userId));
  }
  return workers;
}
