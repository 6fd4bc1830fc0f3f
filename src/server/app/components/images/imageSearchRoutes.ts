/*
 * Answers a search for stock pictures with one page of results, each holding links to JPEGs in
 * three widths. The query is matched against the catalogue's keywords, and just the pictures on
 * the page go on to storage, where a width that is missing is drawn, encoded and kept for later
 * searches. Calls share one map of running drawings, so a second search waits for the first one's
 * work.
 */
import sharp from 'sharp';
import {
  DEFAULT_IMAGE_SEARCH_QUERY,
  IMAGE_API_SEARCH_URL,
  type ImageSearchResponse,
} from '#common/api/imageSearchApi.ts';
import { IMAGE_WIDTH_LARGE, IMAGE_WIDTH_REGULAR } from '#common/images/imageConstants.ts';
import { readNumber, readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { buildFileUrl, type FileStorage } from '../storage/fileStorage.ts';
import { PICTURE_SIZE, PICTURES, type Picture } from './pictureCatalogue.ts';

const PAGE_SIZE = 12;

/** The pictures that are being drawn, by path, so that two searches at once draw a picture once. */
const drawings = new Map<string, Promise<void>>();

async function drawIntoStorage(storage: FileStorage, id: string, picture: Picture, width: number) {
  const data = await sharp(Buffer.from(picture.draw())).resize(width).jpeg({ quality: 90 }).toBuffer();
  await storage.write({ id, contentType: 'image/jpeg', size: data.length }, [data]);
}

/** A picture is drawn when it is first found. */
async function getPictureUrl({ storage, filesOrigin }: GuestCall, picture: Picture, width: number) {
  const id = `stock_${picture.id}_${width}`;
  // The map outlives a single service, so the folder keeps equal ids in different storages apart.
  const path = `${storage.folder}/${id}`;
  // Nothing is awaited between this check and the new entry, so two calls cannot both start the
  // drawing. The entry goes again on success and on failure, so a failed picture is tried anew by
  // a later search.
  if (!storage.get(id) && !drawings.has(path)) {
    drawings.set(
      path,
      drawIntoStorage(storage, id, picture, width).finally(() => drawings.delete(path)),
    );
  }
  await drawings.get(path);
  return buildFileUrl(filesOrigin, id, `${picture.id}.jpg`);
}

async function toResult(call: GuestCall, picture: Picture) {
  const widths = [IMAGE_WIDTH_REGULAR, IMAGE_WIDTH_LARGE, PICTURE_SIZE.width];
  const [regular, large, original] = await Promise.all(widths.map((width) => getPictureUrl(call, picture, width)));
  const { id: pexelsId, description, color, keywords } = picture;
  const image = { ...PICTURE_SIZE, regular, large, original, keywords };
  return { pexelsId, description, color, ...PICTURE_SIZE, image };
}

async function searchImages(call: GuestCall): Promise<ImageSearchResponse> {
  const query = readText(call.query, 'query') ?? '';
  const offset = Math.max(0, readNumber(call.query, 'offset') ?? 0);
  // Without words every picture matches. Words match the start of a keyword, and all must match:
  // "sun oce" finds the sunset over the ocean.
  const words = query === DEFAULT_IMAGE_SEARCH_QUERY ? [] : query.toLowerCase().split(/\s+/);
  const found = PICTURES.filter(({ keywords }) => words.every((word) => keywords.some((key) => key.startsWith(word))));
  const page = found.slice(offset, offset + PAGE_SIZE);
  return { results: await Promise.all(page.map((picture) => toResult(call, picture))), total: found.length };
}

export const imageSearchRoutes: Route[] = [
  { method: 'GET', path: IMAGE_API_SEARCH_URL, access: 'guest', handle: searchImages },
];
