import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField, getFile, getImage } from '../elements/utils/elementPropertyUtils.ts';
import { fileTypeSupportsPreviews, getMimeTypeSupportsMediaPlayer } from './fileTypeUtils.ts';

const hasPreviewError = (element: MaybeElement) => Boolean(getContentField(element, 'previewError'));

/** Whether a stored file is of a kind that gets a preview, and neither that nor its failure has come. */
export const getFileIsAwaitingPreview = (element: MaybeElement) =>
  fileTypeSupportsPreviews(getFile(element)?.type) && !getImage(element) && !hasPreviewError(element);

/** Whether a film is to be heard, not seen. */
export const getIsAudioOnly = (element: MaybeElement) => Boolean(getContentField(element, 'audioOnly'));

export function fileGetMediaPlayerType(element: MaybeElement) {
  const playerType = getMimeTypeSupportsMediaPlayer(getFile(element)?.mime);
  return playerType && (getIsAudioOnly(element) ? 'AUDIO' : playerType);
}

const fileCanShowPreview = (element: MaybeElement) => Boolean(fileGetMediaPlayerType(element) || getImage(element));

/** A file whose media were never switched off shows them. */
export const fileIsShowingFilePreview = (element: MaybeElement) =>
  getContentField(element, 'showMedia') !== false && fileCanShowPreview(element);
