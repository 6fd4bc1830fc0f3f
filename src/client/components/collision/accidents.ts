type Pair = readonly [string, string];

let accidents: Pair[] = [];

/** The pairs that lie on each other, though no hand has put them there. They are no piles, and are moved apart. */
export const getAccidents = (): readonly Pair[] => accidents;

export const isAccident = (id: string, otherId: string) =>
  accidents.some((pair) => pair.includes(id) && pair.includes(otherId));

export const addAccident = (...pair: Pair) => void accidents.push(pair);

export function keepAccidents(isKept: (pair: Pair) => boolean) {
  accidents = accidents.filter(isKept);
}
