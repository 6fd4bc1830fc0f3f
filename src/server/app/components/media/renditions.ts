/*
 * Turns one picture into stored files and the record that points to them. The presets of its kind
 * are split: those marked as original keep the source as it came, the others go to the picture
 * process, which answers the copies together with size and thumb. The copies are then stored one
 * after another, and the record takes what the storage answers under each preset's name.
 */
import { readFile } from 'node:fs/promises';
import { partition } from 'es-toolkit';
import type { ElementImage } from '#common/elements/elementModel.ts';
import { IMAGE_TYPE_CONFIGS, type ImageType } from '#common/media/mediaConstants.ts';
import type { FileStorage } from '../storage/fileStorage.ts';
import type { PictureSource } from './pictures/pictureJobs.ts';
import { runPictureJob } from './pictures/runPictureJob.ts';

type RenditionOrder = {
  /** Who asks for them. */
  person: string;
  imageType: ImageType;
  filesOrigin: string;
  /** The address at which the picture is stored already. */
  original?: string;
};

/** Stores the copies that a kind of picture has, and answers its record. */
export async function createImageRecord(storage: FileStorage, source: PictureSource, order: RenditionOrder) {
  const { person: uploadedBy, imageType, filesOrigin, original } = order;
  const [originals, copied] = partition(IMAGE_TYPE_CONFIGS[imageType].sizes, (preset) => !!preset.original);
  // This comes before the first file is stored, so a source that cannot be read as a picture
  // rejects here and leaves nothing behind.
  const { width, height, format, contentType, transparent, thumb, copies } = await runPictureJob(
    uploadedBy,
    'createCopies',
    source,
    copied,
  );
  const image: ElementImage & { small?: string } = { width, height, transparent, thumb };

  for (const { name, copy } of copies) {
    const file = { uploadedBy, filesOrigin, name: `${name}.webp`, contentType: 'image/webp', isHeavy: 0 };
    image[name] = await storage.add(copy, file);
  }
  if (originals.length > 0) {
    const add = (data: Buffer) =>
      storage.add(data, { uploadedBy, filesOrigin, name: `original.${format}`, contentType });
    // A picture that is stored already keeps its address instead of being stored twice. Otherwise
    // a source given as a path is read into memory here, since the job got by with the path.
    image.original = original ?? (await add(typeof source === 'string' ? await readFile(source) : source));
  }
  return image;
}
