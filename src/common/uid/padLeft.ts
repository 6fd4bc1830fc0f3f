/** The result is always as long as the pad: a longer value loses its leading characters. */
export const padLeft = (value: string | number, pad: string): string => `${pad}${value}`.slice(String(value).length);

export const createPad = (length: number): string => '0'.repeat(length);
