/** As many characters are read in the time that an empty list or object takes. */
const BRACKET_WEIGHT = 20;

function count(sign: string, text: string) {
  let count = 0;
  for (let at = text.indexOf(sign); at >= 0; at = text.indexOf(sign, at + 1)) count += 1;
  return count;
}

/** Whether the value weighs more than that. Stops as soon as it knows. */
export function isHeavierThan(limit: number, value: unknown) {
  let room = limit;
  function fits(inner: unknown): boolean {
    if (typeof inner === 'string') room -= inner.length;
    if (typeof inner !== 'object' || inner === null) return room >= 0;
    room -= BRACKET_WEIGHT;
    if (Array.isArray(inner)) return room >= 0 && inner.every(fits);
    for (const key in inner) {
      room -= key.length;
      if (!fits(inner[key as keyof typeof inner])) return false;
    }
    return room >= 0;
  }
  return !fits(value);
}

/** How long a JSON text would be if it were as quick to read as a plain one. */
export const getWeight = (json: string) =>
  Buffer.byteLength(json) + BRACKET_WEIGHT * (count('[', json) + count('{', json));
