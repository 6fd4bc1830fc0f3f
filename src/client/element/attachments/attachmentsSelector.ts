import type { ElementId, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getContentField, getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElements } from '../selectors/elementSelector.ts';

export const getAttachments = (state: RootState) => state.get('app').get('attachments');

/** The transfer into the element, or the one that a copy of its element waits for too. */
export function findAttachment(
  attachments: ReturnType<typeof getAttachments>,
  elements: ImQVElementMap,
  id: ElementId,
) {
  if (attachments.isEmpty() || attachments.has(id)) return attachments.get(id);
  const element = elements.get(id);
  const uploadId = getContentField(element, 'uploadId');
  if (!uploadId || getImage(element) || getFile(element)) return undefined;
  return attachments.find((_transfer, key) => getContentField(elements.get(key), 'uploadId') === uploadId);
}

export const getAttachment = (state: RootState, id: ElementId) =>
  findAttachment(getAttachments(state), getElements(state), id);

export const hasUploads = (state: RootState) => getAttachments(state).some(({ isUploading }) => Boolean(isUploading));

/** Whether a file on its way would be lost with the page. */
export const hasUploadsAtRisk = (state: RootState) =>
  getAttachments(state).some(({ isUploading, isKept }) => Boolean(isUploading && !isKept));
