/*
 * Hands out signed addresses for uploading files and acknowledges downloads. A request passes the
 * checks of its fields, size, file type, right to the element and room for uploads, in that order.
 * Only then are an id and a ticket made. The ticket covers the id, content type, size and user,
 * and its signature travels in the address.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import {
  PRESIGN_ROUTE,
  type PresignRequest,
  type PresignResponse,
  TRACK_DOWNLOAD_ROUTE,
} from '#common/api/attachmentsApi.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { number, oneOf, optional, record, text } from '../../parsers.ts';
import { requirePermission } from '../permissions/rights.ts';
import { buildFileUrl, createFileId } from '../storage/fileStorage.ts';

const CREATION_WAIT = 5 * SECOND;
const CREATION_POLL_INTERVAL = 25;

const parsePresignRequest = record<PresignRequest>({
  filename: text,
  contentType: text,
  elementId: text,
  fileType: oneOf(Object.values(ATTACHMENT_FILE_TYPES)),
  imageType: optional(oneOf(Object.values(IMAGE_TYPES))),
  fileSize: number,
});

/** A new element comes over the socket, and the request for its upload may overtake it. */
async function requireUploadRight({ elements, holder }: UserCall, elementId: string) {
  const deadline = Date.now() + CREATION_WAIT;
  // Looks before it sleeps, so an existing element costs no wait. A missing one is looked for
  // every 25 ms, for about five seconds.
  while (!elements.getRow(elementId) && Date.now() < deadline) await sleep(CREATION_POLL_INTERVAL);
  // The row is read again, since it may have arrived during the wait or still be missing. If so,
  // the type is undefined.
  requirePermission(elements, holder, elementId, getRequiredSavePermission(elements.getRow(elementId)?.elementType));
}

async function presign(call: UserCall): Promise<PresignResponse> {
  const { filename, contentType, elementId, fileType, imageType, fileSize: size } = parsePresignRequest(call.body);
  // Refuses fractions, negative numbers, NaN and anything too large to be an exact integer, while
  // zero passes.
  if (!Number.isSafeInteger(size) || size < 0) throw badRequest('The size of the file is no number of bytes.');

  const isAvatar = imageType === IMAGE_TYPES.AVATAR;
  // An avatar is held to the rules for images, whatever `fileType` says.
  const validate = isAvatar || fileType === ATTACHMENT_FILE_TYPES.IMAGE ? validateImageFile : validateFile;
  const refusal = validate({ name: filename, type: contentType, size });
  if (refusal) throw badRequest(refusal.message);
  // For an avatar the element id is not looked at, so there is no wait either.
  if (!isAvatar) await requireUploadRight(call, elementId);

  // Asked here too, so that a large file is not sent in vain.
  await call.uploadRoom.require(size);
  // The same id goes into the ticket and the address, which ties the signature to this one file.
  const id = createFileId();
  const signature = await call.uploadTickets.issue({ id, contentType, size, uploadedBy: call.user._id });
  return { presignedUrl: `${buildFileUrl(call.filesOrigin, id, filename)}?signature=${signature}` };
}

export const attachmentRoutes: Route[] = [
  { method: 'POST', path: PRESIGN_ROUTE, handle: presign },
  // The service keeps no statistics, so a download is only acknowledged.
  { method: 'GET', path: TRACK_DOWNLOAD_ROUTE, access: 'guest', handle: () => ({}) },
];
