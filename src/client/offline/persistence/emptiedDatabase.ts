import { attempt, once } from 'es-toolkit';

// The user's pages share the element database. When one has emptied it, the others put in again what they hold.
// Where site data is blocked, there is no database, and Firefox throws at a channel as well.
const getChannel = once(() => attempt(() => new BroadcastChannel('quorvine-elements-emptied'))[1]);

export const announceEmptiedDatabase = (userId: string) => getChannel()?.postMessage(userId);

/** Hears of it when another page has done so. */
export const onEmptiedDatabase = (listener: (userId: string) => void) =>
  getChannel()?.addEventListener('message', ({ data }) => listener(data));
