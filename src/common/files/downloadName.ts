import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField, getFile, getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { isImage } from '../elements/utils/elementTypeUtils.ts';
import { FileType } from './fileKinds.ts';
import { getFileExtension, lookupTypeDefinition } from './fileTypeUtils.ts';

function getNameInUrl(url: string) {
  const name = url.split(/[?#]/)[0]?.split('/').at(-1) ?? '';
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/** Content is as its author sent it, so a text may be anything else. */
const toText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

function getPictureName(element: MaybeElement, url: string) {
  const stored = getNameInUrl(url);
  const mime = toText(getFile(element)?.mime) || 'image/jpeg';
  const extension = getFileExtension(stored) || mime.split('/').at(-1)?.split(/[+;]/)[0];
  const name = toText(getContentField(element, 'uploadFilename')) || stored || 'image';
  if (getFileExtension(name) === extension) return name;
  const hasOtherExtension = lookupTypeDefinition(name).type === FileType.IMAGE;
  return `${hasOtherExtension ? name.replace(/\.\w+$/, '') : name}.${extension}`;
}

/** The name that a file or a picture has on the board, with the ending of what is stored at the address. */
export function getDownloadName(element: MaybeElement, url: string) {
  if (isImage(element)) return getPictureName(element, url);
  const stored = toText(getFile(element)?.filename) || getNameInUrl(url) || 'File';
  const [title, extension] = [toText(getTitle(element)) || stored, getFileExtension(stored)];
  return !extension || getFileExtension(title) === extension ? title : `${title}.${extension}`;
}
