import { createReadStream } from 'node:fs';
import { SAFE_MEDIA_ROUTE } from '#common/api/attachmentsApi.ts';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { type Fields, readFields } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import { Binary, type GuestCall, type Route } from '../../http/route.ts';
import { contentText, oneOf, optional, text } from '../../parsers.ts';
import { createSharedTurns } from '../../turns.ts';
import { findPicture } from './findPicture.ts';
import type { PictureSource } from './pictures/pictureJobs.ts';
import { runPictureJob } from './pictures/runPictureJob.ts';
import { createImageRecord } from './renditions.ts';

const parseImageType = (value: unknown) => optional(oneOf(Object.values(IMAGE_TYPES)))(value) ?? IMAGE_TYPES.ELEMENT;

function parseOptions(options: unknown) {
  try {
    return readFields(JSON.parse(text(options ?? '{}')));
  } catch {
    throw badRequest('The options are no JSON text.');
  }
}

function readPicture({ file, dataUri }: Fields) {
  const data = Buffer.isBuffer(file) ? file : Buffer.from(contentText(dataUri).replace(/^data:[^,]*,/, ''), 'base64');
  if (data.length > MAX_IMAGE_SIZE) throw badRequest('The picture is too large.');
  return data;
}

/** Pictures from elsewhere lie in memory until they have been opened. */
const takeTurn = createSharedTurns(8);

function withPicture<Result>(call: GuestCall, url: unknown, use: (source: PictureSource) => Promise<Result>) {
  const { storage, fetchLimit, caller } = call;
  if (!storage.find(url)) fetchLimit.requireTurn(caller);
  return takeTurn(caller, async () => use(await findPicture(storage, text(url))));
}

async function uploadImage({ storage, uploadRoom, filesOrigin, body, caller }: GuestCall) {
  const imageType = parseImageType(parseOptions(body.options).imageType);
  const picture = readPicture(body);
  await uploadRoom.require(picture.length);
  return createImageRecord(storage, picture, { person: caller, imageType, filesOrigin });
}

async function resizeImage(call: GuestCall) {
  await call.uploadRoom.require(0);
  const { storage, filesOrigin, body, caller } = call;
  const imageType = parseImageType(body.imageType);
  const original = storage.find(body.url) && text(body.url);
  const order = { person: caller, imageType, filesOrigin, original };
  return withPicture(call, body.url, (source) => createImageRecord(storage, source, order));
}

const getThumb = async (call: GuestCall) => ({
  thumb: await withPicture(call, call.query.url, (source) => runPictureJob(call.caller, 'createThumb', source)),
});

const passPictureOn = (call: GuestCall) =>
  withPicture(call, call.query.url, async (source) => {
    const { format, contentType } = await runPictureJob(call.caller, 'inspectPicture', source);
    // A drawing would be served from the origin of the page, and can hold scripts.
    if (format === 'svg') throw badRequest('Drawings are not passed on.');
    call.setHeaders({ 'Cache-Control': 'private, max-age=86400' });
    return new Binary(typeof source === 'string' ? createReadStream(source) : source, contentType);
  });

export const imageRoutes: Route[] = [
  { method: 'POST', path: 'image', handle: uploadImage },
  { method: 'POST', path: 'image/resize', handle: resizeImage },
  { method: 'GET', path: 'image/thumb', handle: getThumb },
];

export const safeMediaRoutes: Route[] = [
  { method: 'GET', path: SAFE_MEDIA_ROUTE, access: 'open', handle: passPictureOn },
];
