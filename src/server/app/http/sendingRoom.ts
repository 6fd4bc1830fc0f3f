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

const IN_ALL = '';
const sums = new Map<string, number>();

const fits = (key: string, length: number, max: number) => (sums.get(key) ?? 0) + length <= max;

function add(key: string, length: number) {
  const sum = (sums.get(key) ?? 0) + length;
  if (sum > 0) sums.set(key, sum);
  else sums.delete(key);
}

/**
 * What is under way lies in memory until it has come whole, by HTTP and by socket. Answers nothing when there is no room
 * for so many more bytes of the person, and else the function that gives it back.
 */
export function takeSendingRoom(person: string, length: number) {
  if (!fits(person, length, MAX_OF_ONE) || (length >= LARGE && !fits(IN_ALL, length, MAX_IN_ALL))) return undefined;
  const keys = [person, IN_ALL];
  for (const key of keys) add(key, length);
  return () => {
    for (const key of keys.splice(0)) add(key, -length);
  };
}
