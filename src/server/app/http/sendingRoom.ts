import { maxBy } from 'es-toolkit';

const MB = 1024 * 1024;

/**
 * In bytes: documents, tables and drawings can be as large. A message that is too long cuts its connection, and would
 * hold up all later ones.
 */
export const MAX_SENT = 64 * MB;
/** In bytes. Whatever is smaller is taken, however much others are sending. */
export const LARGE = MB;
const MAX_OF_ONE = 4 * MAX_SENT;
/** Of all people together: anybody can have many accounts. */
const MAX_IN_ALL = 16 * MAX_SENT;

type Transfer = { person: string; length: number; cutOff(): void };

/** By person, the oldest first. */
const transfers = new Map<string, Set<Transfer>>();
const sums = new Map<string, number>();
let total = 0;

function add({ person, length }: Transfer, sign: 1 | -1) {
  total += sign * length;
  sums.set(person, (sums.get(person) ?? 0) + sign * length);
}

function end(transfer: Transfer) {
  const own = transfers.get(transfer.person);
  if (!own?.delete(transfer)) return;
  add(transfer, -1);
  if (own.size > 0) return;
  transfers.delete(transfer.person);
  sums.delete(transfer.person);
}

/** Whoever holds most makes room for others. Answers whether there is enough. */
function makeRoom(person: string, length: number) {
  while (total + length > MAX_IN_ALL) {
    const [holder = person] = maxBy([...sums], ([, sum]) => sum) ?? [];
    if (holder === person) return false;
    const [oldest] = transfers.get(holder) ?? [];
    end(oldest);
    oldest.cutOff();
  }
  return true;
}

/**
 * What is under way lies in memory until it has come whole, by HTTP and by socket, or until its receiver has read it.
 * Answers nothing when there is no room for so many more bytes of the person, and else the function that gives it back.
 */
export function takeSendingRoom(person: string, length: number, cutOff: () => void) {
  if ((sums.get(person) ?? 0) + length > MAX_OF_ONE) return undefined;
  if (length >= LARGE && !makeRoom(person, length)) return undefined;
  const transfer = { person, length, cutOff };
  const own = transfers.get(person) ?? new Set();
  transfers.set(person, own.add(transfer));
  add(transfer, 1);
  return () => end(transfer);
}
