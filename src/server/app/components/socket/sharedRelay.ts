import type { SocketChannel } from '#common/utils/socket/socketChannels.ts';
import type { Fields } from '../../http/input.ts';
import type { Relay } from './actionHandler.ts';
import type { Receiver } from './receiver.ts';

/** What a relay has asked about a receiver, and what it made of the answers. */
type Case = {
  isSender: boolean;
  heard: [SocketChannel, boolean][];
  readable: [string, boolean][];
  action: Fields | undefined;
};

const isCaseOf = (receiver: Receiver, { isSender, heard, readable }: Case) =>
  receiver.isSender === isSender &&
  heard.every(([channel, answer]) => receiver.hears(channel) === answer) &&
  readable.every(([id, answer]) => receiver.canRead(id) === answer);

/** Answers the very same action to all receivers with the same rights, so that it is made and encoded only once. */
export function shareRelay(relay: Relay): Relay {
  const cases: Case[] = [];

  function addCase(receiver: Receiver) {
    const heard = new Map<SocketChannel, boolean>();
    const readable = new Map<string, boolean>();
    let isPersonal = false;
    const noted = (answers: Map<string, boolean>, key: string, answer: boolean) => {
      answers.set(key, answer);
      return answer;
    };
    const action = relay({
      isSender: receiver.isSender,
      hears: (channel) => noted(heard, channel, receiver.hears(channel)),
      canRead: (id) => noted(readable, id, receiver.canRead(id)),
      getReader() {
        isPersonal = true;
        return receiver.getReader();
      },
    });
    if (!isPersonal) cases.push({ isSender: receiver.isSender, heard: [...heard], readable: [...readable], action });
    return action;
  }

  return (receiver) => {
    const known = cases.find((other) => isCaseOf(receiver, other));
    return known ? known.action : addCase(receiver);
  };
}
