import { inferFileMimeType } from '#common/files/fileTypeInferenceUtils.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { copyPicture } from '../../utils/services/image/copyPicture.ts';

/** Formats that the service cannot read, and the ones that take their place where the browser can. */
const REPLACED_TYPES: Partial<Record<string, string>> = {
  'image/bmp': MimeType.PNG,
  'image/heic': MimeType.JPEG,
  'image/heif': MimeType.JPEG,
};

/** The file with the type that its first bytes tell when it declares none, or a copy that every browser shows. */
export async function toUploadableFile(file: File) {
  const type = await inferFileMimeType(file);
  const newType = REPLACED_TYPES[type ?? ''];
  if (!newType) return type && !file.type ? new File([file], file.name, { type }) : file;

  const picture = await copyPicture({ file, type: newType }).catch(() => undefined);
  if (!picture) return file;
  const extension = newType.replace('image/', '');
  return new File([picture.copy], `${file.name.replace(/\.\w+$/, '')}.${extension}`, { type: newType });
}
