import { groupBy, uniq } from 'es-toolkit';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { DUPLICATE_ELEMENTS_ROUTE, type DuplicateElementsResponse } from '#common/api/elementsApi.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DUPLICATION_COMPLETE,
  ELEMENT_DUPLICATION_PROCESSING,
  ELEMENT_FORCE_LOAD,
} from '#common/elements/elementConstants.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { listOf, optional, record, text } from '../../parsers.ts';
import { holdBack } from '../../publisher.ts';
import { getHomeBoardIds } from '../elementChanges/audience.ts';
import { type ChangeContext, toChangeContext } from '../elementChanges/elementChecks.ts';
import { parseLocation } from '../elementChanges/elementParsers.ts';
import { getContainingBoardId } from '../elementChanges/elementWrites.ts';
import { countAdded } from '../elementStore/dailyRoom.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { limitReading } from '../elementStore/limitReading.ts';
import type { ActionHandler } from '../socket/actionHandler.ts';
import { duplicateElements } from './duplicateElements.ts';

const COPY_FIELDS = { originalElementId: text, newElementId: text };

const parseRequests = listOf(
  record({ ...COPY_FIELDS, newElementLocation: parseLocation, descendants: optional(listOf(record(COPY_FIELDS))) }),
);

/** A board that has been filled is loaded anew; what is new on any other board is sent along. */
function publishCopies({ elements, publish, session }: ChangeContext, targetIds: string[], created: StoredElement[]) {
  const filledBoardIds = targetIds.filter((id) => isBoard(elements.getRow(id)?.elementType));
  const newIds = new Set(created.map(({ _id }) => _id));
  const byBoard = groupBy(created, ({ _id }) => getContainingBoardId(elements, _id));

  for (const [boardId, copies] of Object.entries(byBoard)) {
    if (newIds.has(boardId) || filledBoardIds.includes(boardId)) continue;
    // Copies are sent without `acl`, which not every reader may see. A new board's own only repeats the owner of the
    // board around it.
    const payload = copies.map(({ _id: id, acl: _acl, ...copy }) => ({
      type: ELEMENT_CREATE,
      id,
      ...copy,
      content: elements.get(id)?.content,
      timestamp: copy.meta?.createdTime,
      activity: { boardId },
      remote: true,
    }));
    publish([boardId], { type: BATCH_ACTION_TYPE, payload });
  }

  for (const id of filledBoardIds) {
    const channels = [getPersonalUserChannel(session.userId), ...getHomeBoardIds(elements, id)];
    publish(channels, { type: ELEMENT_FORCE_LOAD, id });
  }
}

function duplicate(call: UserCall): DuplicateElementsResponse {
  const { body, db, elements, publisher, user } = call;
  const requests = parseRequests(body.elements);
  const elementIds = requests.map(({ newElementId }) => newElementId);
  const ownChannel = getPersonalUserChannel(user._id);
  const { publish, release } = holdBack(publisher);

  // The boards hear of the copying only once the right to write to them has been shown.
  let channels = [ownChannel];
  let created: StoredElement[];
  publisher.publish(channels, { type: ELEMENT_DUPLICATION_PROCESSING, elementIds, loading: true });
  try {
    const context = { ...toChangeContext(call, publish), elements: limitReading(elements) };
    created = db.transaction(() => countAdded(db, user._id, () => duplicateElements(context, requests)));
    channels = [ownChannel, ...uniq(elementIds.flatMap((id) => getHomeBoardIds(elements, id)))];
  } finally {
    // The end is told after a failure too: the copy would otherwise stay in its loading state.
    publisher.publish(channels, { type: ELEMENT_DUPLICATION_COMPLETE, elementIds, loading: false });
  }

  publishCopies(toChangeContext(call), elementIds, created);
  release();
  return {};
}

/** The route's work as an action, which keeps its place among the sender's edits. The sender ends the loading state. */
export const handleDuplicateContents: ActionHandler = (action, context) => {
  const requests = parseRequests(action.elements);
  const targetIds = requests.map(({ newElementId }) => newElementId);
  publishCopies(context, targetIds, duplicateElements(context, requests));
};

export const duplicationRoutes: Route[] = [{ method: 'POST', path: DUPLICATE_ELEMENTS_ROUTE, handle: duplicate }];
