/** The service's ids are 24 hexadecimal digits, of which the first 8 are the creation time. */
export const objectIdCreationSeconds = (id: unknown) =>
  typeof id === 'string' ? Number.parseInt(id.slice(0, 8), 16) : 0;

export const dateFromObjectId = (id: unknown) => new Date(objectIdCreationSeconds(id) * 1000);
