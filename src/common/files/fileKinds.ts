import { MAX_IMAGE_SIZE } from './fileConstants.ts';

export const FileType = {
  GENERIC: 'GENERIC',
  IMAGE: 'IMAGE',
  RAW_IMAGE: 'RAW_IMAGE',
  SVG: 'SVG',
  ZIP: 'ZIP',
  HTML: 'HTML',
  CODE: 'CODE',
  PDF: 'PDF',
  AUDIO: 'AUDIO',
  VIDEO: 'VIDEO',
  MSG: 'MSG',
  EMAIL: 'EMAIL',
  TEXT: 'TEXT',
  CSV: 'CSV',
  DOCX: 'DOCX',
  PPTX: 'PPTX',
  XLSX: 'XLSX',
  PAGES: 'PAGES',
  KEYNOTE: 'KEYNOTE',
  NUMBERS: 'NUMBERS',
  SKETCH: 'SKETCH',
  AFDESIGN: 'AFDESIGN',
  PSD: 'PSD',
  LR: 'LR',
  PR: 'PR',
  AI: 'AI',
  IND: 'IND',
  AE: 'AE',
  XD: 'XD',
  MUSE: 'MUSE',
  DW: 'DW',
  AXURE: 'AXURE',
  FONT: 'FONT',
  NON_PREVIEWABLE_FONT: 'NON_PREVIEWABLE_FONT',
  MODEL_3D: 'MODEL_3D',
} as const;

export type FileType = (typeof FileType)[keyof typeof FileType];

export type FileKindDefinition = {
  type: FileType;
  /** The endings of the kind's files, in lower case and without the dot. */
  extensions: readonly string[];
  /** Whether the service makes a picture of such a file. */
  preview?: boolean;
  /** Whether such a file starts as a detail card. */
  forcePreview?: boolean;
  /** The limit in bytes, in place of `DEFAULT_FILE_MAX_SIZE`. */
  maxSize?: number;
  /** The MIME types that a browser can be expected to play. */
  mediaPlayerMimePattern?: RegExp;
  /** The icon. Without one, files of the kind are shown as a bare page. */
  iconName?: `file-${string}`;
};

const kind = <Type extends FileType>(
  type: Type,
  extensions: string,
  fields?: Omit<FileKindDefinition, 'type' | 'extensions'>,
) => ({ type, extensions: extensions.split(' ').filter(Boolean), ...fields });

export const FILE_KIND_DEFINITIONS: { [Type in FileType]: FileKindDefinition & { type: Type } } = {
  GENERIC: kind('GENERIC', ''),
  IMAGE: kind('IMAGE', 'jpg jpeg png gif webp avif tif tiff bmp heic heif', {
    iconName: 'file-image',
    preview: true,
    forcePreview: true,
    maxSize: MAX_IMAGE_SIZE,
  }),
  RAW_IMAGE: kind('RAW_IMAGE', 'raw dng cr2 cr3 nef arw orf raf rw2', { iconName: 'file-raw-image' }),
  SVG: kind('SVG', 'svg', { iconName: 'file-svg', preview: true, forcePreview: true, maxSize: MAX_IMAGE_SIZE }),
  ZIP: kind('ZIP', 'zip rar 7z tar gz tgz bz2 xz', { iconName: 'file-zip' }),
  HTML: kind('HTML', 'html htm xhtml', { iconName: 'file-html' }),
  CODE: kind('CODE', 'js jsx ts tsx css scss json xml yml yaml py rb php java c h cpp cs go rs swift sql sh', {
    iconName: 'file-code',
  }),
  PDF: kind('PDF', 'pdf', { iconName: 'file-acrobat', preview: true }),
  AUDIO: kind('AUDIO', 'mp3 m4a wav aac aif aiff flac ogg oga opus', {
    iconName: 'file-audio',
    mediaPlayerMimePattern: /^audio\/(x-)?(mpeg|mp3|mp4|m4a|aac|wav|wave|flac|ogg|opus|webm)$/,
  }),
  VIDEO: kind('VIDEO', 'mp4 m4v mov webm ogv avi mkv mpg mpeg wmv', {
    iconName: 'file-movie',
    mediaPlayerMimePattern: /^video\/(x-)?(mp4|m4v|quicktime|webm|ogg|matroska)$/,
    maxSize: 5e9,
  }),
  MSG: kind('MSG', 'msg', { iconName: 'file-email' }),
  EMAIL: kind('EMAIL', 'eml', { iconName: 'file-email' }),
  TEXT: kind('TEXT', 'txt md markdown log', { iconName: 'file-plaintext' }),
  CSV: kind('CSV', 'csv tsv', { iconName: 'file-excel' }),
  DOCX: kind('DOCX', 'doc docx odt rtf epub', { iconName: 'file-word' }),
  PPTX: kind('PPTX', 'ppt pptx odp', { iconName: 'file-ppt' }),
  XLSX: kind('XLSX', 'xls xlsx ods', { iconName: 'file-excel' }),
  PAGES: kind('PAGES', 'pages', { iconName: 'file-pages' }),
  KEYNOTE: kind('KEYNOTE', 'key', { iconName: 'file-keynote' }),
  NUMBERS: kind('NUMBERS', 'numbers', { iconName: 'file-numbers' }),
  SKETCH: kind('SKETCH', 'sketch', { iconName: 'file-sketch' }),
  AFDESIGN: kind('AFDESIGN', 'afdesign afphoto fig', { iconName: 'file-design' }),
  PSD: kind('PSD', 'psd psb', { iconName: 'file-photoshop' }),
  LR: kind('LR', 'lrcat lrtemplate', { iconName: 'file-lightroom' }),
  PR: kind('PR', 'prproj', { iconName: 'file-premiere' }),
  AI: kind('AI', 'ai eps', { iconName: 'file-illustrator' }),
  IND: kind('IND', 'indd idml', { iconName: 'file-indesign' }),
  AE: kind('AE', 'aep', { iconName: 'file-aftereffects' }),
  XD: kind('XD', 'xd', { iconName: 'file-experience-design' }),
  MUSE: kind('MUSE', 'muse', { iconName: 'file-muse' }),
  DW: kind('DW', 'dwt', { iconName: 'file-dreamweaver' }),
  AXURE: kind('AXURE', 'rp', { iconName: 'file-axure' }),
  FONT: kind('FONT', 'ttf otf woff woff2', { iconName: 'file-font' }),
  NON_PREVIEWABLE_FONT: kind('NON_PREVIEWABLE_FONT', 'eot ttc dfont', { iconName: 'file-font' }),
  MODEL_3D: kind('MODEL_3D', 'obj fbx stl glb gltf blend 3ds usdz', { iconName: 'file-3d' }),
};

export const isFileType = (value: string | undefined): value is FileType =>
  value !== undefined && Object.hasOwn(FileType, value);
