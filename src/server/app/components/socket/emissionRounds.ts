import { pickBy, throttle } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import {
  ELEMENT_EDIT_COMPLETE,
  ELEMENT_EDIT_START,
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
  ELEMENTS_SELECTED,
} from '#common/elements/selectionConstants.ts';
import { isAppError } from '#common/error/AppError.ts';
import {
  NOTIFICATIONS_MARK_ALL_SEEN,
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
  NOTIFICATIONS_MARK_OBSERVED,
  NOTIFICATIONS_MARK_SEEN,
} from '#common/notifications/notificationConstants.ts';
import {
  USER_ACTIVITY_HEARTBEAT,
  USER_NAVIGATE,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
} from '#common/users/userConstants.ts';
import { CLOCKS_APART, INSUFFICIENT_STORAGE } from '#common/utils/socket/socketConstants.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { isLockFailure, isWriteFailure } from '#server/database/database.ts';
import { logFailure } from '../../backgroundWork.ts';
import { anyFields } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { workFor } from '../../workingTime.ts';
import { findBuriedIds } from '../elementChanges/buriedTexts.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { applyEmission } from './applyEmission.ts';
import type { Connection, Connections, Deliver } from './connections.ts';

export type Acknowledge = (answer: SocketAcknowledgement) => void;
type Emission = { payload: unknown; connection: Connection; acknowledge: Acknowledge };
type Result = Partial<ReturnType<typeof applyEmission>> & { acknowledgement?: SocketAcknowledgement };

/** Requests get their turn between rounds. */
const MAX_ROUND_SIZE = 100;
/** To tell a crowd takes long. The service then rests for this many times as long, so that more comes together. */
const REST_FACTOR = 8;
/** In ms. */
const MAX_REST = 16;

/** Whoever runs the service learns of it once an hour: each window asks again every few seconds. */
const warnOfClocks = throttle(
  () =>
    console.warn(
      `An edit from the future waits until the clock of its device and the clock here agree. Here it is ${new Date().toISOString()}.`,
    ),
  HOUR,
  { edges: ['leading'] },
);

export function describeFailure(error: unknown): SocketAcknowledgement {
  if (isAppError(error)) {
    if (error.code === CLOCKS_APART) {
      warnOfClocks();
      return { status: error.status, error: true, code: error.code, time: Date.now() };
    }
    // Windows send nothing that does not fit, or is too much: it is a fault of theirs, or a stranger's doing.
    if ([400, 413].includes(error.status)) console.warn('A socket message was refused:', error.message);
    return { status: error.status, error: true, name: error.name, code: error.code };
  }
  logFailure('A socket message failed', error);
  return { status: isWriteFailure(error) ? INSUFFICIENT_STORAGE : 500, error: true };
}

/** Stores an emission, with the answer for its sender: nothing is stored of one that cannot be answered. */
export function answerEmission(payload: unknown, stores: Stores, presence: PresenceRegistry, session: Session) {
  const action = anyFields(payload);
  return stores.db.transaction(() => {
    const applied = applyEmission(action, stores, presence, session);
    const { leftOutIds = [], lateCells = {}, inUseIds = [] } = applied;
    const buriedIds = findBuriedIds(stores.elements, action as AppAction, stores.permissionTokens.getHolder(session));
    const remarks = pickBy({ buriedIds, leftOutIds, lateCells, inUseIds }, (ids) => Object.keys(ids).length > 0);
    return { ...applied, acknowledgement: { status: 200, ...remarks } };
  });
}

/** What windows send by themselves while their user reads, for which there need be no room on the disk. */
const NOTED_IN_PASSING: unknown[] = [
  ...[USER_NAVIGATE, USER_ACTIVITY_HEARTBEAT, USER_NOTIFICATIONS_CHECKED, USER_QUICK_NOTES_CHECKED],
  ...[ELEMENTS_SELECTED, ELEMENTS_DESELECTED, ELEMENTS_DESELECT_ALL, ELEMENT_EDIT_START, ELEMENT_EDIT_COMPLETE],
  ...[NOTIFICATIONS_MARK_SEEN, NOTIFICATIONS_MARK_OBSERVED, NOTIFICATIONS_MARK_ALL_SEEN],
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
];

/**
 * Stores the emissions that arrive together in one transaction, since a commit waits for the disk, and then tells
 * everybody of them at once.
 */
export function createEmissionRounds(stores: Stores, presence: PresenceRegistry, connections: Connections) {
  const waiting: (Emission & { end(): void })[] = [];
  let isScheduled = false;
  let restEnd = 0;

  /** Only those who are signed in get an answer. Without one, the client keeps the edit until its user is back. */
  const apply = ({ payload, connection: { session } }: Emission): Result =>
    stores.sessions.get(session.sid) ? answerEmission(payload, stores, presence, session) : {};

  function attempt(emission: Emission, isAnswerable: (error: unknown) => boolean): Result {
    try {
      return workFor(emission.connection.session.userId, () => apply(emission));
    } catch (error) {
      if (!isAnswerable(error)) throw error;
      if (isWriteFailure(error) && NOTED_IN_PASSING.includes(anyFields(emission.payload).type))
        return { acknowledgement: { status: 200 } };
      return { acknowledgement: describeFailure(error) };
    }
  }

  function applyTogether(emissions: Emission[]): Result[] {
    try {
      return stores.db.transaction(() => emissions.map((emission) => attempt(emission, isAppError)));
    } catch (error) {
      // Each emission by itself would wait for the lock as long again.
      if (isLockFailure(error)) return emissions.map(() => ({ acknowledgement: describeFailure(error) }));
      // Nothing of the round is stored. Whatever one emission has run into is no matter of the others.
      return emissions.map((emission) => attempt(emission, () => true));
    }
  }

  function announce({ settle, relays = [], acknowledgement }: Result, sender: Connection, deliver: Deliver) {
    try {
      settle?.();
      deliver(relays, sender);
      return acknowledgement;
    } catch (error) {
      return describeFailure(error);
    }
  }

  function run() {
    isScheduled = false;
    const emissions = waiting.splice(0, MAX_ROUND_SIZE);
    const results = applyTogether(emissions);
    const start = performance.now();
    connections.deliverTogether((deliver) => {
      for (const [index, { connection, acknowledge, end }] of emissions.entries()) {
        const acknowledgement = announce(results[index], connection, deliver);
        if (acknowledgement) acknowledge(acknowledgement);
        end();
      }
    });
    const end = performance.now();
    restEnd = end + Math.min(MAX_REST, REST_FACTOR * (end - start));
    schedule();
  }

  function schedule() {
    if (isScheduled || waiting.length === 0) return;
    isScheduled = true;
    const rest = restEnd - performance.now();
    if (rest > 0) setTimeout(run, rest);
    else setImmediate(run);
  }

  return {
    /** Resolves when the emission has been dealt with. */
    take: (emission: Emission) =>
      new Promise<void>((end) => {
        waiting.push({ ...emission, end });
        schedule();
      }),
  };
}
