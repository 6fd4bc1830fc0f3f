import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { ExportFormat, ExportMimeType, ExportQuality } from '#common/export/exportConstants.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { badRequest } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { oneOf, optional, record, text } from '../../parsers.ts';
import { logAccess } from '../admin/accessLog.ts';
import { getDescendants } from '../elementChanges/elementWrites.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { createReader } from '../permissions/rights.ts';
import { EXTENSIONS, toFileName } from './exportFiles.ts';
import { writeDocument } from './linear/writeDocument.ts';
import { createNamer, getMailedLink, writeZip } from './mediaArchive.ts';

const { PDF, DOCX, MARKDOWN, PLAIN_TEXT } = ExportMimeType;

const parseRequest = record({
  userId: text,
  format: optional(oneOf([ExportFormat.linear])),
  fileType: optional(oneOf([PDF, DOCX, MARKDOWN, PLAIN_TEXT])),
  quality: optional(oneOf(Object.values(ExportQuality))),
});

type BulkRequest = ReturnType<typeof parseRequest>;

const getName = (board: StoredElement) => toFileName(String(getTitle(board) ?? ''));

/** The link opens the archive for anybody, so it goes to the staff member by mail and stays out of the log. */
async function exportBoards(call: UserCall, root: StoredElement, boards: StoredElement[], request: BulkRequest) {
  const { userId, fileType = PDF, quality } = request;
  const getFreeName = createNamer();
  const failures: string[] = [];

  async function* writeDocuments() {
    for (const board of boards) {
      try {
        const options = { includeChildBoards: false, locale: 'en' };
        const { filesOrigin } = call;
        const blocks = await call.blockReader.read({ elementId: board._id, holder: { userId }, filesOrigin, options });
        const data = await writeDocument(call, blocks, { fileType, quality, locale: options.locale });
        yield { name: getFreeName(`${getName(board)}.${EXTENSIONS[fileType]}`), chunks: [data] };
      } catch (error) {
        failures.push(`Board ${board._id} failed: ${error}`);
      }
    }
  }

  const path = await call.exportFiles.add(call.caller, `${getName(root)}.zip`, writeZip(writeDocuments()));
  const outcome = [
    `Bulk export of ${root._id}: ${boards.length - failures.length} of ${boards.length} boards.`,
    ...failures,
  ];
  console.info(outcome.join('\n'));
  if (!call.user.email) return;
  call.mailer.send(call.user.email, {
    subject: `${getName(root)}.zip is ready`,
    paragraphs: [...outcome, 'The link works for one hour.'],
    button: { label: 'Download the ZIP file', path: getMailedLink(call, path) },
    endsAt: Date.now() + HOUR,
  });
}

/** One document for a board and for each board below it, as far as the named user may read them. */
export function startBulkExport(call: UserCall) {
  const request = parseRequest(call.body);
  const { canRead } = createReader(call.elements, { userId: request.userId });
  const root = call.elements.get(call.params.boardId ?? '');
  if (!root || !isBoard(root) || isDeleted(root) || !canRead(root._id))
    throw badRequest('This user has no board with that id.');
  logAccess(call, root._id, 'Bulk export');

  const below = getDescendants(call.elements, root._id, (element) => !isElementInTrashSection(element));
  const boards = [root, ...below].filter((element) => isBoard(element) && canRead(element._id));
  exportBoards(call, root, boards, request).catch((error) => console.error(`Bulk export of ${root._id} failed`, error));
  return {};
}
