import { FILE_KIND_DEFINITIONS, FileType, isFileType } from '#common/files/fileKinds.ts';

export type FileIconStyle = 'outlined' | 'large' | 'mini';
export type FileIconTheme = 'light' | 'dark';

/** Where a picture stands in the one set that holds all styles and themes. */
export const getFileIconKey = (name: string, style: FileIconStyle, theme: FileIconTheme) => `${style}/${theme}/${name}`;

export function getFileIconName(fileType: string | undefined) {
  const { iconName } = FILE_KIND_DEFINITIONS[isFileType(fileType) ? fileType : FileType.GENERIC];
  return iconName ?? 'file-file';
}
