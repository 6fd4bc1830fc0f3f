import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getFile } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublishedMediaDownloadDisabled } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { toStorageUrl } from '../../utils/storageUrls.ts';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';
import { getElements } from '../selectors/elementSelector.ts';

/** What is known of the file, even before it is stored. */
export const getFileData = ({ element, attachment }: { element: MaybeElement; attachment?: AttachmentTransfer }) =>
  getFile(element) ?? attachment?.data;

/** The file's address, if it is safe: a frame would run a script address, and any writer can put one there. */
export function getFileUrl(element: MaybeElement) {
  const url = getFile(element)?.url;
  return url && /^https?:\/\//.test(url) ? (toStorageUrl(url) ?? url) : undefined;
}

/** Whether the file can be downloaded. The owner of a published board can keep its visitors from that. */
export function getShowDownloadOption(state: RootState, elementId: string) {
  if (canWrite(getElementPermissions(state, { elementId }))) return true;
  const boards = getGoverningBoards((id) => getElements(state).get(id), elementId);
  return !boards.some(getIsPublishedMediaDownloadDisabled);
}
