import { once } from 'es-toolkit';

// The user's pages share the element database. When one has emptied it, the others put in again what they hold.
const getChannel = once(() => new BroadcastChannel('quorvine-elements-emptied'));

export const announceEmptiedDatabase = (userId: string) => getChannel().postMessage(userId);

/** Hears of it when another page has done so. */
export const onEmptiedDatabase = (listener: (userId: string) => void) =>
  getChannel().addEventListener('message', ({ data }) => listener(data));
