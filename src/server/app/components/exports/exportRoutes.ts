import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { ExportFormat, ExportMimeType, ExportQuality } from '#common/export/exportConstants.ts';
import { badRequest, notFound } from '../../http/refusals.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { flag, lenient, oneOf, optional, record, text } from '../../parsers.ts';
import { staffRoute } from '../admin/staffRoute.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { requireReadRight } from '../permissions/rights.ts';
import { startBulkExport } from './bulkExport.ts';
import { exportCanvas } from './canvasExport.ts';
import { EXTENSIONS, toFileName } from './exportFiles.ts';
import { requireWithinLimit } from './exportRefusals.ts';
import { writeDocument } from './linear/writeDocument.ts';
import { findBoardMedia, isArchiveMailed, requireDownloadRight, sendMediaArchive } from './mediaArchive.ts';

const parseRequest = record({
  format: oneOf(Object.values(ExportFormat)),
  fileType: oneOf(Object.values(ExportMimeType)),
  quality: optional(oneOf(Object.values(ExportQuality))),
  permissionId: optional(text),
  includeChildBoards: optional(flag),
  locale: lenient((value) => Intl.getCanonicalLocales(text(value))[0]),
  timezone: lenient((value) => new Intl.DateTimeFormat('en', { timeZone: text(value) }).resolvedOptions().timeZone),
});

type ExportRequest = ReturnType<typeof parseRequest>;

function requireReadable({ elements, holder, params: { elementId = '' } }: GuestCall) {
  requireReadRight(elements, holder, elementId);
  const element = elements.get(elementId);
  if (!element || isDeleted(element)) throw notFound('This has been deleted.');
  return element;
}

/** A person's next export waits for the one that is being made, but not longer than the limit says. */
const requireTurn = ({ exportLimit, caller }: GuestCall) => exportLimit.requireTurn(caller);

function exportAsLaidOut(call: GuestCall, board: StoredElement, request: ExportRequest) {
  const { fileType, quality, permissionId, locale, timezone } = request;
  const isPdf = fileType === ExportMimeType.PDF;
  if (!isBoard(board) || !(isPdf || fileType === ExportMimeType.PNG))
    throw badRequest('Only a board has a canvas, and it is exported as PDF or PNG.');
  requireWithinLimit(call.elements.getRowsOnBoard(board._id).length);
  const title = String(getTitle(board) ?? '');
  const isSharp = quality === ExportQuality.high;
  const endTurn = requireTurn(call);
  const order = { boardId: board._id, title, isPdf, isSharp, permissionId, locale, timezone };
  return exportCanvas(call, order).finally(endTurn);
}

async function exportAsDocument(call: GuestCall, element: StoredElement, request: ExportRequest) {
  const { fileType, quality, includeChildBoards = false, locale = 'en', timezone } = request;
  if (fileType === ExportMimeType.PNG) throw badRequest('A document cannot be exported as a picture.');
  const { holder, filesOrigin } = call;
  const options = { includeChildBoards, locale, timezone };
  const endTurn = requireTurn(call);
  try {
    const blocks = await call.blockReader.read({ elementId: element._id, holder, filesOrigin, options });
    return await writeDocument(call, blocks, { fileType, quality, locale });
  } finally {
    endTurn();
  }
}

async function exportElement(call: GuestCall) {
  const request = parseRequest(call.body);
  const element = requireReadable(call);
  const write = request.format === ExportFormat.canvas ? exportAsLaidOut : exportAsDocument;
  const data = await write(call, element, request);
  const fileName = `${toFileName(String(getTitle(element) ?? ''))}.${EXTENSIONS[request.fileType]}`;
  return { fileUrl: call.filesOrigin + (await call.exportFiles.add(call.caller, fileName, [data])) };
}

function exportBoardMedia(call: UserCall) {
  const sessionId = text(call.body.sessionId);
  const board = requireReadable(call);
  if (!isBoard(board)) throw badRequest('Only the files of a board can be exported.');
  requireDownloadRight(call, board._id);
  const endTurn = requireTurn(call);
  const media = findBoardMedia(call, board._id);
  const isMailed = isArchiveMailed(call.storage, media);
  sendMediaArchive(call, { board, media, sessionId, isMailed })
    .catch((error) => console.error('Failed to build an archive', error))
    .finally(endTurn);
  return { isMailed };
}

export const exportRoutes: Route[] = [
  { method: 'POST', path: 'export/:elementId', access: 'guest', handle: exportElement },
  { method: 'POST', path: 'export/:elementId/zip', handle: exportBoardMedia },
  staffRoute('POST', 'export/:boardId/bulk', startBulkExport),
];
