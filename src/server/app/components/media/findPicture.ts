import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { badRequest } from '../../http/refusals.ts';
import type { FileStorage } from '../storage/fileStorage.ts';
import { isHeavyFile } from './heavyFiles.ts';
import type { PictureSource } from './pictures/pictureJobs.ts';
import { safeFetch } from './safeFetch.ts';

/** What picture jobs open for an address that a user has chosen. */
export async function findPicture(storage: FileStorage, url: string): Promise<PictureSource> {
  const file = storage.find(url);
  if (file && (await isHeavyFile(storage, file))) throw badRequest('This picture is too large to be opened.');
  const isStored = file && file.size <= MAX_IMAGE_SIZE;
  return isStored ? storage.getPath(file) : (await safeFetch(storage, url, { maxSize: MAX_IMAGE_SIZE })).data;
}
