export const numbersAscending = (a: number, b: number) => a - b;
export const numbersDescending = (a: number, b: number) => b - a;

/** Items without a text come last, and only among them does the fallback decide. */
export const sortByString =
  <Item>(getText: (item: Item) => string | null | undefined, fallback: (a: Item, b: Item) => number = () => 0) =>
  (a: Item, b: Item): number => {
    const textA = getText(a);
    const textB = getText(b);
    if (textA && textB) return textA.localeCompare(textB);
    if (textA) return -1;
    return textB ? 1 : fallback(a, b);
  };
