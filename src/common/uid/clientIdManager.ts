import { randomInt } from 'es-toolkit';
import { createClientId, initOffset } from './clientId.ts';
import { CLIENT_OFFSET_MAX, TICK_MAX } from './uidConstants.ts';

type ClientIdResponse = { clientId: string; clientTick: number };

let origin = { serverId: 0, workerId: 0 };

const socketConnections = new Map<string, string>();
const clientIds = new Map<string, number>();

export function init(serverId = 0, workerId = 0, offset?: number): void {
  origin = { serverId, workerId };
  initOffset(offset || randomInt(CLIENT_OFFSET_MAX));
}

/** The tick starts in the lowest quarter of its range, which leaves most of the range for ids. */
export const getClientIdResponse = (): ClientIdResponse => ({
  clientId: createClientId(origin.serverId, origin.workerId),
  clientTick: randomInt(TICK_MAX / 4),
});

export function clientConnected(socketId: string): ClientIdResponse {
  const response = getClientIdResponse();
  socketConnections.set(socketId, response.clientId);
  clientIds.set(response.clientId, response.clientTick);
  return response;
}

export function clientDisconnected(socketId: string): void {
  const clientId = socketConnections.get(socketId);
  socketConnections.delete(socketId);
  if (clientId) clientIds.delete(clientId);
}

export const getTick = (clientId: string): number | undefined => clientIds.get(clientId);

export function setTick(clientId: string, tick: number): void {
  clientIds.set(clientId, tick);
}
