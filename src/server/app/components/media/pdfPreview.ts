import { once } from 'node:events';
import sharp from 'sharp';
import { SECOND } from '#common/utils/timeUtil.ts';
import { startThread } from '../../startThread.ts';

const TIME_LIMIT = 30 * SECOND;

/** The first page as a picture. Drawn in a thread of its own, which a hostile document can only hold up for a while. */
export async function renderPdfPreview(document: Buffer) {
  const worker = startThread(new URL('./pdfPreview.worker.ts', import.meta.url), document);
  try {
    const [{ data, width, height }] = await once(worker, 'message', { signal: AbortSignal.timeout(TIME_LIMIT) });
    return await sharp(data, { raw: { width, height, channels: 4 } })
      .flatten({ background: 'white' })
      .png()
      .toBuffer();
  } finally {
    await worker.terminate();
  }
}
