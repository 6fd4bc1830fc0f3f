/**
 * Draws a loaded image to a fresh canvas, scaled to the given size or at its own, for the exports
 * below to turn into a smaller PNG or into raw pixels. The transparency test works on the pixels
 * alone and needs no document.
 */
function drawImageToNewCanvasContext(image: HTMLImageElement, width = image.width, height = image.height) {
  // The canvas is sized first: a new size resets the settings of the context.
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const ctx = canvas.getContext('2d');
  if (!ctx) throw new Error('Could not get canvas context');
  ctx.imageSmoothingQuality = 'high';
  ctx.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { canvas, ctx };
}

/** Gives the data address of a PNG. */
export function drawResizedImageToCanvasContext(image: HTMLImageElement, width: number) {
  // A very flat picture keeps one row: 3000 by 10 at width 100 gives 0.33, which rounds down to 0.
  const height = Math.max(1, Math.floor((image.height * width) / image.width));
  return drawImageToNewCanvasContext(image, width, height).canvas.toDataURL();
}

export function getImagePixels(image: HTMLImageElement) {
  const { canvas, ctx } = drawImageToNewCanvasContext(image);
  return ctx.getImageData(0, 0, canvas.width, canvas.height);
}

export function hasTransparentPixel({ data }: ImageData) {
  // Each pixel takes four bytes with alpha last, so the indexes are 3, 7, 11 and so on.
  for (let alphaIndex = 3; alphaIndex < data.length; alphaIndex += 4) {
    if (data[alphaIndex] !== 255) return true;
  }
  return false;
}

export const getImageHasTransparency = (image: HTMLImageElement) => hasTransparentPixel(getImagePixels(image));
