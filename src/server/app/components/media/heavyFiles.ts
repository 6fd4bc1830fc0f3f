import { MimeType } from '#common/media/mimeTypeConstants.ts';
import type { FileStorage, NewFile } from '../storage/fileStorage.ts';
import { runPictureJob } from './pictures/runPictureJob.ts';

/** What is being looked at, by the files' ids. */
const running = new Map<string, Promise<boolean>>();

async function lookAt(storage: FileStorage, file: NewFile) {
  const { id, contentType, uploadedBy = '' } = file;
  const isDrawing = contentType === MimeType.SVG;
  const isHeavy = await runPictureJob(uploadedBy, 'isHeavyPicture', storage.getPath(file), isDrawing);
  storage.noteIsHeavy(id, isHeavy);
  return isHeavy;
}

/**
 * Whether the file is a picture before which windows would stand still. It is looked at once: when it has been uploaded, or
 * when an older one is next asked for. If that fails, the next to ask has it looked at again.
 */
export async function isHeavyFile(storage: FileStorage, file: NewFile) {
  const { id, isHeavy } = file;
  if (typeof isHeavy === 'number') return isHeavy === 1;
  const look =
    running.get(id) ??
    lookAt(storage, file)
      .catch(() => false)
      .finally(() => running.delete(id));
  running.set(id, look);
  return look;
}
