import { EventEmitter } from 'node:events';
import type { Host } from './hostTypes.ts';

const TICK = 2000;
const SHORTEST_SLEEP = 20_000;

/** Nothing tells a Node process that the computer sleeps. Afterwards the clock has jumped, and both events are told. */
export function watchPower(): Host['onPower'] {
  const events = new EventEmitter();
  let lastTick = Date.now();

  setInterval(() => {
    const hasSlept = Date.now() - lastTick > SHORTEST_SLEEP;
    lastTick = Date.now();
    if (!hasSlept) return;
    events.emit('suspend');
    events.emit('resume');
  }, TICK).unref();

  return (event, listener) => void events.on(event, listener);
}
