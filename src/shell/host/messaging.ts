import type { Delivery } from './bridge.ts';
import type { HostMessages, WindowRequestChannel } from './hostTypes.ts';

const STATE_CHANNEL: WindowRequestChannel = 'sync-request-state';

/** One load of the page, from the moment when it took the state. It can be sent to once it has said that it listens. */
type PageDocument = { number: number; waiting: string[]; deliver?: (delivery: Delivery) => void };

/**
 * The shell's end of the bridge. Across a reload no action is lost or comes twice: each answer with the state begins a
 * new numbered document, which gets exactly the actions that were sent after that answer.
 */
export function createMessaging() {
  const answers = new Map<string, () => unknown>();
  const listeners = new Map<string, (payload: unknown) => void>();
  let lastNumber = 0;
  let current: PageDocument | undefined;
  let betweenPages: (() => void) | undefined;

  function flush() {
    if (!current?.deliver || current.waiting.length === 0) return;
    current.deliver({ documentNumber: current.number, actions: current.waiting.splice(0) });
  }

  const messages: HostMessages = {
    answerSync: (channel, answer) => void answers.set(channel, answer),
    on: (channel, listener) => void listeners.set(channel, listener),
    sendRemoteAction(action) {
      if (current?.waiting.push(JSON.stringify(action)) === 1) queueMicrotask(flush);
    },
  };

  return {
    messages,

    receive: (channel: string, payload: unknown) => listeners.get(channel)?.(payload),

    answerSync(channel: string) {
      const answer = answers.get(channel);
      if (!answer) return undefined;
      if (channel !== STATE_CHANNEL) return JSON.stringify({ value: answer() });
      current = undefined;
      betweenPages?.();
      betweenPages = undefined;
      lastNumber += 1;
      current = { number: lastNumber, waiting: [] };
      return JSON.stringify({ documentNumber: lastNumber, value: answer() });
    },

    startDelivery(documentNumber: number, deliver: (delivery: Delivery) => void) {
      if (current?.number !== documentNumber) return;
      current.deliver = deliver;
      flush();
    },

    beforeNextPage(step: () => void) {
      betweenPages = step;
    },

    endDelivery() {
      current = undefined;
    },
  };
}

export type Messaging = ReturnType<typeof createMessaging>;
