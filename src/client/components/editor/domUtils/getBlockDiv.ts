/**
 * Finds the div drawn for a block through its offset key, quoted for the selector; null when there
 * is none.
 */
export const getBlockDiv = (blockKey: string) =>
  document.querySelector<HTMLElement>(`div[data-offset-key=${JSON.stringify(`${blockKey}-0-0`)}]`);
