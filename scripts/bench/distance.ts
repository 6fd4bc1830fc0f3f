import { once } from 'node:events';
import { Worker } from 'node:worker_threads';

/**
 * An address at which the service seems to stand `roundTrip` milliseconds away. The line has a thread of its own, since
 * a busy service does not hold up what is already on its way.
 */
export async function standAway(origin: string, roundTrip: number) {
  const { hostname, port } = new URL(origin);
  const workerData = { hostname, port: Number(port), roundTrip };
  const line = new Worker(new URL('./distantLine.ts', import.meta.url), { workerData });
  const [farPort] = await once(line, 'message');
  return { origin: `http://${hostname}:${farPort}`, close: () => line.terminate() };
}
