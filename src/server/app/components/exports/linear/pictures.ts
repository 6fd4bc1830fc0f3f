import { chunk } from 'es-toolkit';
import type { GuestCall } from '#server/app/http/route.ts';
import { findPicture } from '../../media/findPicture.ts';
import { runPictureJob } from '../../media/pictures/runPictureJob.ts';
import type { Block, PictureBlock } from './blocks.ts';

const REGULAR_WIDTH = 1200;
const LOADED_AT_ONCE = 4;
/** Twice as fine as on the screen. */
const SKETCH_DENSITY = 144;

/** Always a JPEG. The size is the one at which it is shown, which may be less than that of the data. */
export type Picture = { data: Buffer; width: number; height: number };

/** Pictures that could not be had are missing. */
export type Pictures = ReadonlyMap<PictureBlock, Picture>;

type Tools = Pick<GuestCall, 'storage' | 'caller'>;

async function loadPicture({ storage, caller }: Tools, block: PictureBlock, isOriginalSize: boolean): Promise<Picture> {
  if (block.type === 'sketch') {
    const options = { background: block.paper, maxWidth: REGULAR_WIDTH, density: SKETCH_DENSITY };
    return runPictureJob(caller, 'createPrint', Buffer.from(block.svg), options);
  }
  const url = isOriginalSize ? block.originalUrl : block.url;
  const print = await runPictureJob(caller, 'createPrint', await findPicture(storage, url), {
    background: '#fff',
    maxWidth: isOriginalSize ? undefined : REGULAR_WIDTH,
    drawing: block.drawing,
  });
  const scale = Math.min(1, (block.ownWidth ?? print.width) / print.width);
  return { data: print.data, width: print.width * scale, height: print.height * scale };
}

export async function loadPictures(tools: Tools, blocks: Block[], isOriginalSize: boolean): Promise<Pictures> {
  const pictures = new Map<PictureBlock, Picture>();
  for (const group of chunk(
    blocks.filter((block) => block.type === 'picture' || block.type === 'sketch'),
    LOADED_AT_ONCE,
  ))
    await Promise.allSettled(
      group.map(async (block) => pictures.set(block, await loadPicture(tools, block, isOriginalSize))),
    );
  return pictures;
}

/** Below a picture in a PDF file, in points. */
export const PICTURE_GAP = 8;

/** In points, at 96 pixels an inch where there is room. */
export function fitPicture({ width, height }: Picture, maxWidth: number, maxHeight: number) {
  const scale = Math.min(0.75, maxWidth / width, maxHeight / height);
  return { width: width * scale, height: height * scale };
}
