import { limitAsync, noop } from 'es-toolkit';
import { randomString } from '#common/uid/randomString.ts';
import { deviceShelf } from './deviceShelf.ts';
import { unsavedRecords } from './unsavedRecords.ts';

const FILE_PREFIX = 'file ';

/** A file that lies on this device, or at least in this page. */
export type KeptFile = {
  fileKey: string;
  file: File;
  /** Whether the device has room for it. */
  isKept: Promise<boolean>;
};

/** The files that the device has no room for, or has not written yet. */
const heldFiles = new Map<string, File>();

/** A few at a time: the page stands still while the browser takes over a file, and the disk has to read others meanwhile. */
const writeInTurn = limitAsync((key: string, file: File) => deviceShelf.writeFile(key, file), 2);

/**
 * Keeps files on this device for as long as a draft names their keys, which `putRecord` sees to. A file is written once,
 * whatever becomes of the record.
 */
export function keepFiles(files: readonly File[], putRecord: (fileKeys: string[]) => void): KeptFile[] {
  const keyed = files.map((file) => ({ fileKey: FILE_PREFIX + randomString(16), file }));
  putRecord(keyed.map(({ fileKey }) => fileKey));
  void unsavedRecords.save();
  return keyed.map(({ fileKey, file }) => {
    heldFiles.set(fileKey, file);
    const isKept = writeInTurn(fileKey, file).then(
      () => heldFiles.delete(fileKey),
      () => false,
    );
    return { fileKey, file, isKept };
  });
}

/** Nothing when the page that had the file ended before it was written. */
export const readKeptFile = async (fileKey: string) =>
  heldFiles.get(fileKey) ?? (await deviceShelf.readFile(fileKey).catch(() => undefined));

/** Clears away the files whose draft has ended. The draft goes first, so that none is ever without its file. */
export async function removeEndedFiles() {
  await unsavedRecords.save();
  await deviceShelf.removeUnnamedFiles(FILE_PREFIX, 'draft ').catch(noop);
}
