export const markAsSeen = (mask: number | undefined, code: number) => (mask ?? 0) | code;

export const markAsUnseen = (mask: number | undefined, code: number) => (mask ?? 0) & ~code;

/** A code of several bits counts as seen only when all of them are. */
export const hasSeen = (mask: number | undefined, code: number) => ((mask ?? 0) & code) === code;
