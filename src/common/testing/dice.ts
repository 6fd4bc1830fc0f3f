export type Roll = (sides: number) => number;

/** The rolls repeat themselves for a seed, so that a failure can be looked into. */
export function createDice(seed: number): Roll {
  let state = seed + 1;
  return (sides) => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff;
    return (state >> 8) % sides;
  };
}
