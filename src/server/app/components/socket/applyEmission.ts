import { uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { getActionSize, MAX_ACTION_SIZE } from '#common/actions/splitAction.ts';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { Fields } from '../../http/input.ts';
import {
  anyFields,
  flag,
  isLaidOutSoon,
  lenient,
  listOf,
  optional,
  record,
  requirePlain,
  shortText,
  text,
  wholeNumber,
  within,
} from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import type { Maker } from '../editLog/editLog.ts';
import { keepWithinReach } from '../editLog/workWithinReach.ts';
import { keepContentInRoom } from '../elementChanges/contentRoom.ts';
import { getContainingBoardId } from '../elementChanges/elementWrites.ts';
import { countAdded, requireRoomToday } from '../elementStore/dailyRoom.ts';
import { createContentsLimit, limitReading, requireAcceptable } from '../elementStore/limitReading.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { type ActionContext, type Relay, toChannels } from './actionHandler.ts';
import { getActionHandler } from './actionHandlers.ts';
import { claimEmission, getLeftOutOf, noteLeftOutOf } from './emissionStore.ts';
import { getRelayEnvelope } from './envelope.ts';

const parseMarks = record({
  emissionId: optional(shortText),
  partOf: optional(shortText),
  tokens: lenient(listOf(lenient(text))),
  isReplay: lenient(flag),
});

const parseMaker = record({
  step: lenient(wholeNumber),
  isReplay: lenient(flag),
  user: lenient(record({ clientId: lenient(shortText) })),
});

/** By which window, and in which of its steps, an action was made. */
function getMaker(action: Fields, { userId }: Session): Maker {
  const { user, ...made } = parseMaker(action);
  return { userId, clientId: user?.clientId, ...made };
}

export const getPermissionTokens = (payload: unknown) =>
  lenient(parseMarks)(payload)?.tokens?.filter((token) => token !== undefined) ?? [];

/**
 * In ms. A single edit takes as long as it needs: only many of long texts, large tables or elements with thousands of synced
 * copies come near the limit.
 */
const MAX_EDITING_TIME = 5000;

function applyBatch(batch: Fields, context: ActionContext): Relay {
  const relays = listOf(anyFields)(batch.payload).map((member) =>
    context.limitTime(() => applyAction({ ...member, replay: batch.replay, isReplay: batch.isReplay }, context)),
  );
  return (receiver) => {
    const payload = relays
      .map((relay) => relay(receiver))
      .flatMap((member) => (member ? { ...member, batched: true } : []));
    return payload.length > 0 ? { payload } : undefined;
  };
}

function applyAction(action: Fields, context: ActionContext): Relay {
  const envelope = getRelayEnvelope(action, context.session.userId);
  const handle = envelope.type === BATCH_ACTION_TYPE ? applyBatch : getActionHandler(envelope.type);
  const isSilent = action.silent === true;
  const circumstances = { actorId: context.session.userId, isSilent };
  const relay = within(envelope.type, () =>
    handle(action, {
      ...context,
      maker: getMaker(action, context.session),
      isSilent,
      report: (deed) => context.afterCommit(() => context.activity.emit('activity', { ...deed, ...circumstances })),
    }),
  );

  return (receiver) => {
    const fields = receiver.isSender ? undefined : relay?.(receiver);
    return fields && { ...envelope, ...fields };
  };
}

/** Has the sender's windows read the boards on which something was left out, as far as it may read them. */
const reloadBoards = ({ elements }: Stores, { userId }: Session, leftOutIds: Iterable<ElementId>): Relay[] =>
  uniq([...leftOutIds].map((id) => getContainingBoardId(elements, id))).map(
    (id) =>
      ({ hears, canRead }) =>
        hears(getPersonalUserChannel(userId)) && canRead(id)
          ? { type: ELEMENT_FORCE_LOAD, id, timestamp: Date.now() }
          : undefined,
  );

/** What an action has come to, for when it is safe on the disk. */
type Outcome = {
  /** What is to be delivered, in order. */
  relays: readonly Relay[];
  /** Elements whose change was not made, and of which the user is to be told. */
  leftOutIds?: ElementId[];
  /** Of the tables among them, the cells that others had filled first. */
  lateCells?: Record<ElementId, string[]>;
  /** Those of them that others have in hand. */
  inUseIds?: ElementId[];
  settle?(): void;
};

/** Applies an action, and gathers what is to be told of it. */
function apply(
  action: Fields,
  stores: Stores,
  presence: PresenceRegistry,
  session: Session,
  withhold?: ActionContext['withhold'],
) {
  const announcements: Relay[] = [];
  const effects: (() => void)[] = [];
  const leftOut = new Map<ElementId, boolean>();
  const lateCells: Record<ElementId, string[]> = {};
  const deadline = performance.now() + MAX_EDITING_TIME;
  const context: ActionContext = {
    ...stores,
    elements: limitReading(stores.elements, !!withhold),
    session,
    presence,
    withhold,
    maker: getMaker(action, session),
    holder: stores.permissionTokens.getHolder(session),
    announce: (relay) => announcements.push(relay),
    report() {},
    publish: (channels, announcement) => announcements.push(toChannels(channels, announcement)),
    afterCommit: (effect) => effects.push(effect),
    countContents: createContentsLimit(stores.elements),
    limitTime(edit) {
      requireAcceptable(performance.now() <= deadline);
      return edit();
    },
    noteLeftOut(id, isTold = false, cells = []) {
      leftOut.set(id, isTold || leftOut.get(id) === true);
      if (cells.length > 0) lateCells[id] = [...(lateCells[id] ?? []), ...cells];
    },
  };
  const relay = applyAction(action, context);
  keepContentInRoom(context, action as AppAction);
  return { relay, announcements, effects, leftOut, lateCells };
}

/**
 * Stores all of an action or, by throwing, none of it. An emission that has been stored before does nothing, and is answered
 * as it was then.
 */
export function applyEmission(action: Fields, stores: Stores, presence: PresenceRegistry, session: Session): Outcome {
  const { db } = stores;
  const { userId } = session;
  requirePlain(action, isLaidOutSoon);
  requireAcceptable(getActionSize(action) <= MAX_ACTION_SIZE);
  const { emissionId, partOf, isReplay } = parseMarks(action);

  const store = () => {
    if (emissionId && !claimEmission(db, userId, emissionId, partOf)) return undefined;
    requireRoomToday(db, userId, action);
    if (!isReplay) return { ...apply(action, stores, presence, session), inUseIds: [] };
    const sender = { maker: getMaker(action, session), holder: stores.permissionTokens.getHolder(session) };
    return keepWithinReach(stores, presence, sender, action, (remaining, withheld) => {
      const replayed = apply(remaining, stores, presence, session, (id) => withheld.set(id, false));
      for (const id of withheld.keys()) replayed.leftOut.set(id, true);
      return { ...replayed, inUseIds: [...withheld].flatMap(([id, isInUse]) => (isInUse ? id : [])) };
    });
  };
  const applied = db.transaction(() => countAdded(db, userId, store));
  if (!applied) return { relays: [], leftOutIds: getLeftOutOf(db, userId, emissionId ?? '') };

  const { relay, announcements, effects, leftOut, lateCells, inUseIds } = applied;
  const leftOutIds = [...leftOut].flatMap(([id, isTold]) => (isTold ? id : []));
  if (emissionId && leftOutIds.length > 0) noteLeftOutOf(db, userId, emissionId, leftOutIds);
  return {
    relays: [relay, ...announcements, ...reloadBoards(stores, session, leftOut.keys())],
    leftOutIds,
    lateCells,
    inUseIds,
    settle() {
      presence.touch(session);
      stores.chores.wake();
      for (const effect of effects) effect();
    },
  };
}
