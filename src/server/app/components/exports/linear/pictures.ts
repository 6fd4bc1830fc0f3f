import { chunk } from 'es-toolkit';
import sharp from 'sharp';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { safeFetch } from '../../media/safeFetch.ts';
import type { FileStorage } from '../../storage/fileStorage.ts';
import type { Block, PictureBlock } from './blocks.ts';

const REGULAR_WIDTH = 1200;
const LOADED_AT_ONCE = 4;
/** At which a drawing's units are its pixels. */
const PIXELS_PER_INCH = 72;

/** Always a JPEG. */
export type Picture = { data: Buffer; width: number; height: number };

/** Without those that could not be had. */
export type Pictures = ReadonlyMap<PictureBlock, Picture>;

async function readSource(storage: FileStorage, block: PictureBlock, isOriginalSize: boolean) {
  if (block.type === 'sketch') return sharp(Buffer.from(block.svg), { density: 2 * PIXELS_PER_INCH });
  const url = isOriginalSize ? block.originalUrl : block.url;
  return sharp((await safeFetch(storage, url, { maxSize: MAX_IMAGE_SIZE })).data).rotate();
}

async function loadPicture(storage: FileStorage, block: PictureBlock, isOriginalSize: boolean) {
  const image = await readSource(storage, block, isOriginalSize);
  image.flatten({ background: block.type === 'sketch' ? block.paper : '#fff' });
  if (!isOriginalSize || block.type === 'sketch') image.resize({ width: REGULAR_WIDTH, withoutEnlargement: true });
  const { data, info } = await image.jpeg({ quality: 88 }).toBuffer({ resolveWithObject: true });
  return { data, width: info.width, height: info.height };
}

export async function loadPictures(storage: FileStorage, blocks: Block[], isOriginalSize: boolean): Promise<Pictures> {
  const pictures = new Map<PictureBlock, Picture>();
  for (const group of chunk(
    blocks.filter((block) => block.type === 'picture' || block.type === 'sketch'),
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
