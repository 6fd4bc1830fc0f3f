import { BRACKET_WEIGHT } from '#common/elements/recordLimits.ts';

function count(character: string, text: string) {
  let count = 0;
  for (let at = text.indexOf(character); at >= 0; at = text.indexOf(character, at + 1)) count += 1;
  return count;
}

/** How long a JSON text would be, in bytes, if it were as quick to read as a plain one. */
export const getWeight = (json: string) =>
  Buffer.byteLength(json) + BRACKET_WEIGHT * (count('[', json) + count('{', json));

/** Whether the value's JSON text is about longer than that. Stops as soon as it knows. */
export function isLongerThan(limit: number, value: unknown) {
  let room = limit;
  function fits(inner: unknown): boolean {
    room -= typeof inner === 'string' ? inner.length : 3;
    if (room < 0 || typeof inner !== 'object' || inner === null) return room >= 0;
    if (Array.isArray(inner)) return inner.every(fits);
    for (const key in inner) {
      room -= key.length;
      if (!fits(inner[key as keyof typeof inner])) return false;
    }
    return true;
  }
  return !fits(value);
}
