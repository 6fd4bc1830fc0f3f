import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import type { FileStorage } from '../storage/fileStorage.ts';
import type { PictureSource } from './pictures/pictureJobs.ts';
import { safeFetch } from './safeFetch.ts';

/** What picture jobs open for an address that a user has chosen. */
export async function findPicture(storage: FileStorage, url: string): Promise<PictureSource> {
  const file = storage.find(url);
  const isStored = file && file.size <= MAX_IMAGE_SIZE;
  return isStored ? storage.getPath(file) : (await safeFetch(storage, url, { maxSize: MAX_IMAGE_SIZE })).data;
}
