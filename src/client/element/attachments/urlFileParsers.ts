import { getFileExtension } from '#common/files/fileTypeUtils.ts';

const MAX_SHORTCUT_SIZE = 100_000;

/** Reads a shortcut of Windows or Linux. */
const readKeyValFile = (text: string) => text.match(/^\s*URL=(.*)$/m)?.[1];

/** Reads a shortcut of macOS. */
function readPlistFile(text: string) {
  const keys = [...new DOMParser().parseFromString(text, 'text/xml').querySelectorAll('key')];
  const value = keys.find(({ textContent }) => textContent === 'URL')?.nextElementSibling;
  return value?.tagName === 'string' ? value.textContent : undefined;
}

const FILE_TYPES = new Map([
  ['url', readKeyValFile],
  ['desktop', readKeyValFile],
  ['webloc', readPlistFile],
]);

/** The web address in a shortcut file. Nothing for any other file. */
export async function readUrlFromFile(file: File) {
  const read = FILE_TYPES.get(getFileExtension(file.name));
  if (!read || file.size > MAX_SHORTCUT_SIZE) return undefined;
  const url = read(await file.text().catch(() => ''))?.trim();
  return url && /^https?:\/\//i.test(url) ? url : undefined;
}
