import { limitAsync } from 'es-toolkit';
import type { PictureCopy, PictureCopyOrder } from './pictureCopy.worker.ts';

async function runWorker(order: PictureCopyOrder) {
  const worker = new Worker(new URL('./pictureCopy.worker.ts', import.meta.url), { type: 'module' });
  try {
    const { copy, transparent } = await new Promise<PictureCopy>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<PictureCopy>) => resolve(data);
      worker.onerror = reject;
      worker.postMessage(order);
    });
    if (!copy) throw new Error('The picture cannot be read');
    return { copy, transparent };
  } finally {
    worker.terminate();
  }
}

/**
 * Copies pictures off the window's thread, which a large photo would hold up for seconds, and few at a time for the
 * memory they take. Rejects for what cannot be read whole.
 */
export const copyPicture = limitAsync(runWorker, 2);
