import { FILE_KIND_DEFINITIONS, type FileKindDefinition, FileType, isFileType } from './fileKinds.ts';

const { GENERIC, AUDIO, VIDEO } = FILE_KIND_DEFINITIONS;

/** The ending in lower case. Empty for a name without a dot, or whose only dot leads it. */
export function getFileExtension(name: string) {
  const dot = name.lastIndexOf('.');
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : '';
}

export const lookupTypeDefinitionsByExtension = (extension: string): FileKindDefinition =>
  Object.values(FILE_KIND_DEFINITIONS).find(({ extensions }) => extensions.includes(extension)) ?? GENERIC;

export const lookupTypeDefinition = (name: string) => lookupTypeDefinitionsByExtension(getFileExtension(name));

/** The kind and the ending by the name, and the declared type. */
export const getFileType = ({ name, type: mime }: { name: string; type: string }) => ({
  type: lookupTypeDefinition(name).type,
  ext: getFileExtension(name),
  mime,
});

/** Whether the service makes a picture of the file. */
export const isPreviewableFile = (name: string) => Boolean(lookupTypeDefinition(name).preview);

/** Whether the file opens as a card even without a player. */
const isForcePreviewableFile = (name: string) => Boolean(lookupTypeDefinition(name).forcePreview);

export const fileTypeSupportsPreviews = (type: string | undefined) =>
  isFileType(type) && Boolean(FILE_KIND_DEFINITIONS[type].preview);

export type MediaPlayerType = typeof FileType.AUDIO | typeof FileType.VIDEO;

export const getMimeTypeSupportsMediaPlayer = (mimeType = ''): MediaPlayerType | undefined =>
  [AUDIO, VIDEO].find(({ mediaPlayerMimePattern }) => mediaPlayerMimePattern?.test(mimeType))?.type;

export const showFileInDetailView = ({ name, type }: { name: string; type: string }) =>
  Boolean(getMimeTypeSupportsMediaPlayer(type)) || isForcePreviewableFile(name);

/** A name without a known ending gets the one that its content type suggests. */
export function getFileName({ name }: { name: string }, contentType?: string | null): string {
  if (lookupTypeDefinition(name).type !== FileType.GENERIC) return name;
  // "image/svg+xml" and "text/plain; charset=utf-8" go on after the subtype.
  const subtype = contentType?.match(/\/([^/+;\s]+)/)?.[1];
  return subtype ? `${name}.${subtype}` : name;
}
