import type { ElementId } from '#common/elements/elementModel.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { getPersonalUserChannel, type SocketChannel } from '#common/utils/socket/socketChannels.ts';
import type { Fields } from '../../http/input.ts';
import type { Publisher } from '../../publisher.ts';
import type { Stores } from '../../serviceContext.ts';
import type { Maker } from '../editLog/editLog.ts';
import type { Deed } from '../notifications/activity.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Session } from '../sessions/sessionStore.ts';
import type { Receiver } from './receiver.ts';

/**
 * What one connection gets of an action; nothing, when it is not to hear of it. Asked once the change is stored, and
 * only once for all those of whom it learns the same.
 */
export type Relay = (receiver: Receiver) => Fields | undefined;

export type ActionContext = Stores & {
  session: Session;
  holder: PermissionHolder;
  presence: PresenceRegistry;
  /** Absent for what does not come from a window. */
  maker?: Maker;
  /** Whether others are to take no notice, as of what a window does by itself. */
  isSilent?: boolean;
  /** Has an undo or redo start anew without its changes of the element. Absent for any other action. */
  withhold?(id: ElementId): void;
  /** Sends an action of the service's own after the sender's, to the sender too. */
  announce(relay: Relay): void;
  /** `announce` for an action that is the same for everybody on the channels. */
  publish: Publisher['publish'];
  /** Tells the notifier, once the change is stored. */
  report(deed: Deed): void;
  /**
   * The sender's change of the element was not made, because others have been faster: its window is to read the board
   * anew. `isTold`: the user is told, too. Of a table, `cells` names those that were left out.
   */
  noteLeftOut(id: ElementId, isTold?: boolean, cells?: readonly string[]): void;
  /** Called before all that lies in the element is read or filed anew. Refuses an action that does so too often. */
  countContents(id: ElementId): void;
  /** Does one of the edits that an action asks for. Refuses to begin another when those before have taken too long. */
  limitTime<Result>(edit: () => Result): Result;
  /** For what a rollback could not take back. */
  afterCommit(effect: () => void): void;
};

/**
 * Checks and stores one action, inside the transaction of its emission, and throws to refuse it.
 * The relay that it answers gives the action's own fields: type and envelope are added for it. The sending window gets none
 * of it: what that is to learn goes through `announce`.
 */
export type ActionHandler = (action: Fields, context: ActionContext) => Relay | undefined;

export const toChannels =
  (channels: readonly SocketChannel[], fields: Fields): Relay =>
  (receiver) =>
    channels.some(receiver.hears) ? fields : undefined;

export const toOwnDevices = ({ session: { userId } }: ActionContext, fields?: Fields) =>
  toChannels([getPersonalUserChannel(userId)], { ...fields, userId });
