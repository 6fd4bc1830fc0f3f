/*
 * Runs in a worker: each message orders one picture to be decoded, scaled if a width is given,
 * checked for transparency and encoded anew, and gets one message back.
 */
import { hasTransparentPixel } from './imageCanvas.ts';

export type PictureCopyOrder = { file: Blob; type: string; width?: number };
/** There is no copy when the browser cannot read the whole picture. */
export type PictureCopy = { copy?: Blob; transparent: boolean };

async function copyPicture({ file, type, width }: PictureCopyOrder): Promise<PictureCopy> {
  // With only the width given, the height follows in proportion.
  const bitmap = await createImageBitmap(file, width ? { resizeWidth: width, resizeQuality: 'medium' } : {});
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  const ctx = canvas.getContext('2d', { willReadFrequently: true });
  ctx?.drawImage(bitmap, 0, 0);
  const pixels = ctx?.getImageData(0, 0, canvas.width, canvas.height);
  return { copy: await canvas.convertToBlob({ type }), transparent: !!pixels && hasTransparentPixel(pixels) };
}

// A failure is answered as well, without a `copy`, so that the waiting side can reject.
addEventListener('message', async ({ data }: MessageEvent<PictureCopyOrder>) =>
  postMessage(await copyPicture(data).catch((): PictureCopy => ({ transparent: false }))),
);
