import { SAFE_MEDIA_ROUTE } from '#common/api/attachmentsApi.ts';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { type Fields, readFields } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import { Binary, type GuestCall, type Route } from '../../http/route.ts';
import { contentText, oneOf, optional, text } from '../../parsers.ts';
import { runPictureJob } from './pictures/runPictureJob.ts';
import { createImageRecord } from './renditions.ts';
import { safeFetch } from './safeFetch.ts';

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

async function fetchPicture({ storage, fetchLimit, caller }: GuestCall, url: unknown) {
  if (!storage.find(url)) fetchLimit.requireTurn(caller);
  return (await safeFetch(storage, text(url), { maxSize: MAX_IMAGE_SIZE })).data;
}

function uploadImage({ storage, filesOrigin, body, caller }: GuestCall) {
  const imageType = parseImageType(parseOptions(body.options).imageType);
  return createImageRecord(storage, readPicture(body), { person: caller, imageType, filesOrigin });
}

async function resizeImage(call: GuestCall) {
  const { storage, filesOrigin, body, caller } = call;
  const imageType = parseImageType(body.imageType);
  const data = await fetchPicture(call, body.url);
  const original = storage.find(body.url) && text(body.url);
  return createImageRecord(storage, data, { person: caller, imageType, filesOrigin, original });
}

const getThumb = async (call: GuestCall) => ({
  thumb: await runPictureJob(call.caller, 'createThumb', await fetchPicture(call, call.query.url)),
});

async function passPictureOn(call: GuestCall) {
  const data = await fetchPicture(call, call.query.url);
  const { format, contentType } = await runPictureJob(call.caller, 'inspectPicture', data);
  // A drawing would be served from the origin of the page, and can hold scripts.
  if (format === 'svg') throw badRequest('Drawings are not passed on.');
  call.setHeaders({ 'Cache-Control': 'private, max-age=86400' });
  return new Binary(data, contentType);
}

export const imageRoutes: Route[] = [
  { method: 'POST', path: 'image', handle: uploadImage },
  { method: 'POST', path: 'image/resize', handle: resizeImage },
  { method: 'GET', path: 'image/thumb', handle: getThumb },
];

export const safeMediaRoutes: Route[] = [
  { method: 'GET', path: SAFE_MEDIA_ROUTE, access: 'open', handle: passPictureOn },
];
