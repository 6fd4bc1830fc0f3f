import type { AppAction } from '../../actions/actionTypes.ts';
import type { SocketChannel } from './socketChannels.ts';

/** The marks that the socket manager puts on whatever it sends. */
type EmissionMarks = {
  /** The emission's id stays the same through every resend, so that the service applies an emission once. */
  emissionId?: string;
  /** The emission that this one was cut from. The service may have that already. */
  partOf?: string;
  /** Whether the emission may have been sent before. */
  replay?: boolean;
  /** The number of the retry. */
  attempt?: number;
  /** Whether the emission had been waiting for a connection. */
  bufferFlush?: boolean;
  monitoring?: Record<string, unknown>;
  /** The undo step of its window that the emission belongs to, and whether it takes that back or repeats it. */
  step?: number;
  isReplay?: boolean;
};

/** The payload of an "action" event on its way to the service. */
export type PreparedServerAction = Omit<AppAction, 'user'> &
  EmissionMarks & {
    user: { _id: string; clientId?: string; clientTick?: number };
    /** The members of a batch. */
    payload?: PreparedServerAction[];
  };

/** The payload of an "action-piece" event: a part of an action that is written out and packed. */
export type MessagePiece = { messageId: string; start: number; size: number; bytes: Uint8Array };

/** The answer to an action that came along with the request for a new connection. */
export type LateAnswer = { emissionId: string; answer: SocketAcknowledgement };

/** The payload of an "update-channels" event. */
export type ChannelsUpdate = { joined: SocketChannel[]; left: SocketChannel[] };

/** The service's answer to an emission. `status` reads as in HTTP. */
export type SocketAcknowledgement = {
  status?: number;
  error?: boolean;
  name?: string;
  code?: string;
  /** How many bytes of a message have arrived that is not whole yet. */
  received?: number;
  /** The service's time, when its clock keeps it from taking the emission. */
  time?: number;
  /** Elements into which the emission wrote a text although they had been deleted. */
  buriedIds?: string[];
  /** Elements that stay as they are, because others have changed them, or taken the new place away. */
  leftOutIds?: string[];
  /** Of the tables among them, by their ids, the names of the cells that others had filled first. */
  lateCells?: Record<string, string[]>;
  /** Those of them in which others may be writing. */
  inUseIds?: string[];
};
