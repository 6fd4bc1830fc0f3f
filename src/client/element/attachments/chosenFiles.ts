import { SIGNATURE_LENGTH, sniffImageContentType } from '#common/files/fileTypeUtils.ts';

const SHORTCUT_NAME = /\.(url|desktop|webloc)$/i;
const MAX_SHORTCUT_SIZE = 100_000;

/** The same file, with the type that its first bytes tell when it declares none. */
export async function withContentType(file: File) {
  if (file.type) return file;
  const head = await file
    .slice(0, SIGNATURE_LENGTH)
    .arrayBuffer()
    .catch(() => new ArrayBuffer());
  const type = sniffImageContentType(new Uint8Array(head));
  return type ? new File([file], file.name, { type }) : file;
}

function readPropertyListUrl(text: string) {
  const keys = [...new DOMParser().parseFromString(text, 'text/xml').querySelectorAll('key')];
  const value = keys.find(({ textContent }) => textContent === 'URL')?.nextElementSibling;
  return value?.tagName === 'string' ? value.textContent : undefined;
}

/** The web address in a shortcut file of Windows, Linux or macOS. Nothing for any other file. */
export async function readUrlFromFile(file: File) {
  if (!SHORTCUT_NAME.test(file.name) || file.size > MAX_SHORTCUT_SIZE) return undefined;
  const text = await file.text().catch(() => '');
  const url = (/\.webloc$/i.test(file.name) ? readPropertyListUrl(text) : text.match(/^\s*URL=(.*)$/m)?.[1])?.trim();
  return url && /^https?:\/\//i.test(url) ? url : undefined;
}
