import type { Socket } from 'socket.io';

type Line = Socket['conn'];

/**
 * Runs the work and lets what it sends over each free line leave in one write, which costs more than all else about a
 * small message.
 */
export function writeTogether(lines: readonly Line[], work: () => void) {
  const freeLines = lines.filter(({ transport }) => transport.writable);
  // Messages gather in front of a transport that cannot be written to.
  for (const { transport } of freeLines) transport.writable = false;
  try {
    work();
  } finally {
    for (const { transport, request } of freeLines) {
      transport.writable = true;
      request.socket.cork();
      transport.emit('ready');
      request.socket.uncork();
    }
  }
}
