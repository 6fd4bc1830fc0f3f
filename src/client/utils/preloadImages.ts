/**
 * Setting `src` starts the loading; the caller receives the image objects.
 */
export const preloadImages = (addresses: readonly string[]) =>
  addresses.map((src) => Object.assign(new Image(), { src }));
