import { inferFileMimeType } from '#common/files/fileTypeInferenceUtils.ts';

/** The same file, with the type that its first bytes tell when it declares none. */
export async function withContentType(file: File) {
  const type = await inferFileMimeType(file);
  return type && !file.type ? new File([file], file.name, { type }) : file;
}
