/*
 * Packs the pictures and files of a board into one ZIP archive and tells its user where to get it.
 * findBoardMedia picks the elements, listEntries opens their files one after another, and writeZip
 * turns these into chunks that sendMediaArchive hands to exportFiles. Both generators work on
 * demand, so a file is opened only when the archive has come to it. sendMediaArchive calls neither
 * requireDownloadRight nor isArchiveMailed, so both belong before it.
 */
import { createReadStream } from 'node:fs';
import { parse } from 'node:path';
import { sumBy, uniqBy } from 'es-toolkit';
import { Zip, ZipPassThrough } from 'fflate';
import { boardMediaFilter } from '#common/boards/boardMediaFilter.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { notifyBoardExport } from '#common/export/exportActions.ts';
import { getMediaUrl } from '#common/export/mediaArchive.ts';
import { getDownloadName } from '#common/files/downloadName.ts';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import { getIsPublishedMediaDownloadDisabled } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { forbidden } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import { safeFetch } from '../media/safeFetch.ts';
import { getPermission } from '../permissions/rights.ts';
import type { FileStorage } from '../storage/fileStorage.ts';
import { toFileName } from './exportFiles.ts';

/** The format's sizes have 32 bits. */
const MAX_ARCHIVE_SIZE = 3.9e9;
const LARGE_ARCHIVE_MEGABYTES = 50;

/**
 * Stored files come as a stream and fetched ones as an array in memory; "for await" in writeZip
 * reads either.
 */
type Entry = { name: string; chunks: AsyncIterable<Uint8Array> | Uint8Array[] };

export function requireDownloadRight({ elements, holder }: UserCall, boardId: string) {
  // One governing board that disables downloads is enough, but whoever can write to this board is
  // exempt.
  const isDisabled = getGoverningBoards(elements.get, boardId).some(getIsPublishedMediaDownloadDisabled);
  if (isDisabled && !canWrite(getPermission(elements, holder, boardId)))
    throw forbidden('The files of this board cannot be downloaded.');
}

/** Names are told apart without regard to case, as some file systems do. */
export function createNamer() {
  const taken = new Set<string>();
  /** Of each name, how many there are. */
  const copies = new Map<string, number>();
  return (wanted: string) => {
    // Slashes go first, since parse would take what stands before them for a folder and drop it.
    const { name, ext } = parse(wanted.replaceAll('/', ' '));
    const [stem, extension] = [toFileName(name), ext && `.${toFileName(ext)}`];
    let free = stem + extension;
    const key = free.toLowerCase();
    // The count goes on where the last copy ended: "a.png" wanted three times gives "a.png", "a
    // (2).png" and "a (3).png". The loop still checks each name, as "a (2).png" may have been
    // wanted for itself.
    let copy = copies.get(key) ?? 1;
    for (; taken.has(free.toLowerCase()); copy++) free = `${stem} (${copy + 1})${extension}`;
    copies.set(key, copy);
    taken.add(free.toLowerCase());
    return free;
  };
}

async function open(storage: FileStorage, element: StoredElement, url: string, room: number) {
  const file = storage.find(url);
  // A stored file that is larger than the room left counts as missing and is not fetched instead.
  if (file) return file.size <= room ? { size: file.size, chunks: createReadStream(storage.getPath(file)) } : undefined;
  if (!isImage(element)) return undefined;

  // A failed fetch gives undefined, so that one lost picture does not end the whole archive.
  const fetched = await safeFetch(storage, url, { maxSize: Math.min(MAX_IMAGE_SIZE, room) }).catch(() => undefined);
  return fetched && { size: fetched.data.length, chunks: [fetched.data] };
}

/** A file comes once, however many elements show it. */
export function findBoardMedia({ elements, storage }: UserCall, boardId: string) {
  const media = elements.getRowsOnBoard(boardId).map(parseElement).filter(boardMediaFilter).filter(getMediaUrl);
  // Two addresses of the same stored file have one id and count once; files from elsewhere are
  // compared by address.
  return uniqBy(media, (each) => storage.find(getMediaUrl(each))?.id ?? getMediaUrl(each));
}

/** Large archives are mailed, and those with pictures from elsewhere, whose size only fetching will tell. */
export function isArchiveMailed(storage: Pick<FileStorage, 'find'>, media: readonly ElementLike[]) {
  // A single picture that is not stored makes the sum infinite. Other media that is not stored
  // adds nothing, as open leaves it out too.
  const bytes = sumBy(media, (each) => storage.find(getMediaUrl(each))?.size ?? (isImage(each) ? Infinity : 0));
  // The size is rounded to tenths of a megabyte: 50,040,000 bytes count as 50 and are not mailed,
  // 50,050,000 count as 50.1 and are.
  return Math.round(bytes / 1e5) / 10 > LARGE_ARCHIVE_MEGABYTES;
}

/** The files that cannot be had are named in a last entry. */
async function* listEntries(storage: FileStorage, media: StoredElement[]): AsyncIterable<Entry> {
  const getFreeName = createNamer();
  const missing: string[] = [];
  // The limit lies some 395 million bytes below 2 to the power of 32, which leaves space for
  // headers and the list of missing files.
  let room = MAX_ARCHIVE_SIZE;

  for (const element of media) {
    const url = getMediaUrl(element);
    if (typeof url !== 'string') continue;
    // The name is taken before the file is opened, so a missing file keeps its own and shares it
    // with no entry.
    const name = getFreeName(getDownloadName(element, url));
    const source = await open(storage, element, url, room);
    if (source) yield { name, chunks: source.chunks };
    else missing.push(`${name}\t${url}\n`);
    // Only files that went in use up room, so a smaller one can still follow one that did not fit.
    room -= source?.size ?? 0;
  }
  if (missing.length > 0) yield { name: getFreeName('Not included.txt'), chunks: [Buffer.from(missing.join(''))] };
}

/** Holds one chunk at a time. Nothing is compressed, as most media is already. */
export async function* writeZip(entries: AsyncIterable<Entry>) {
  const written: Uint8Array[] = [];
  // The callback runs during the calls of add, push and end, so an error thrown here comes out of
  // writeZip.
  const zip = new Zip((error, chunk) => {
    if (error) throw error;
    written.push(chunk);
  });

  for await (const { name, chunks } of entries) {
    const file = new ZipPassThrough(name);
    // The file must be added before its first chunk is pushed, as only then does its output reach
    // the archive.
    zip.add(file);
    for await (const chunk of chunks) {
      file.push(chunk);
      yield* written.splice(0);
    }
    // The stream does not tell which chunk is its last, so an empty one closes the entry.
    file.push(new Uint8Array(), true);
  }
  zip.end();
  // Here come the end of the last file and the archive's directory, which end has just written.
  yield* written;
}

/** An address on the files' origin. As in every mail, its host is never that of a request. */
export const getMailedLink = ({ getAppOrigin, getFilesOrigin }: UserCall, path: string) =>
  getFilesOrigin(new URL(getAppOrigin()).hostname) + path;

type ArchiveOrder = { board: StoredElement; media: StoredElement[]; sessionId: string; isMailed: boolean };

/** Tells all windows of the user; the one with that session id downloads. */
export async function sendMediaArchive(call: UserCall, { board, media, sessionId, isMailed }: ArchiveOrder) {
  const { storage, exportFiles, publisher, mailer, user } = call;
  const fileName = `${toFileName(String(getTitle(board) ?? ''))}.zip`;
  const announce = (downloadUrl: string | null) =>
    publisher.publish(
      [getPersonalUserChannel(user._id)],
      notifyBoardExport({ id: board._id, userId: user._id, fileName, downloadUrl, sessionId }),
    );

  // On failure the windows get null for an address, and the caller still gets the error.
  const path = await exportFiles.add(user._id, fileName, writeZip(listEntries(storage, media))).catch((error) => {
    announce(null);
    throw error;
  });
  announce(call.filesOrigin + path);
  if (!user.email || !isMailed) return;

  // The text names the hour that endsAt reckons with, so the two change together.
  mailer.send(user.email, {
    subject: `${fileName} is ready`,
    paragraphs: ['The images and files of your board are ready to download. The link works for one hour.'],
    button: { label: 'Download the ZIP file', path: getMailedLink(call, path) },
    endsAt: Date.now() + HOUR,
  });
}
