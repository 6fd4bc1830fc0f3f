import { chunk } from 'es-toolkit';
import sharp from 'sharp';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { safeFetch } from '../../media/safeFetch.ts';
import type { FileStorage } from '../../storage/fileStorage.ts';
import type { Block, PictureBlock, TextBlock } from './blocks.ts';

const REGULAR_WIDTH = 1200;
const LOADED_AT_ONCE = 4;

/** Always a JPEG. */
export type Picture = { data: Buffer; width: number; height: number };

/** Without those that could not be had. */
export type Pictures = ReadonlyMap<PictureBlock, Picture>;

async function loadPicture(storage: FileStorage, { url, originalUrl }: PictureBlock, isOriginalSize: boolean) {
  const fetched = await safeFetch(storage, isOriginalSize ? originalUrl : url, { maxSize: MAX_IMAGE_SIZE });
  const image = sharp(fetched.data).rotate().flatten({ background: '#fff' });
  if (!isOriginalSize) image.resize({ width: REGULAR_WIDTH, withoutEnlargement: true });
  const { data, info } = await image.jpeg({ quality: 88 }).toBuffer({ resolveWithObject: true });
  return { data, width: info.width, height: info.height };
}

export async function loadPictures(storage: FileStorage, blocks: Block[], isOriginalSize: boolean): Promise<Pictures> {
  const pictures = new Map<PictureBlock, Picture>();
  for (const group of chunk(
    blocks.filter((block) => block.type === 'picture'),
    LOADED_AT_ONCE,
  ))
    await Promise.allSettled(
      group.map(async (block) => pictures.set(block, await loadPicture(storage, block, isOriginalSize))),
    );
  return pictures;
}

/** In points, at 96 pixels an inch where there is room. */
export function fitPicture({ width, height }: Picture, maxWidth: number, maxHeight: number) {
  const scale = Math.min(0.75, maxWidth / width, maxHeight / height);
  return { width: width * scale, height: height * scale };
}

export const toPictureLink = ({ originalUrl }: PictureBlock): TextBlock => ({
  type: 'text',
  runs: [{ text: originalUrl, href: originalUrl }],
});
