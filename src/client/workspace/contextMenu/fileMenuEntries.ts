import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isFile, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { getDownloadName } from '#common/files/downloadName.ts';
import { getOriginalImage } from '#common/images/imageEdits.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { downloadFile } from '../../element/attachments/downloadFile.ts';
import { getFileUrl, getShowDownloadOption } from '../../element/file/fileElementUtils.ts';
import { getImageDownload } from '../../element/image/modal/imageModalUtils.ts';
import { logger } from '../../logger/logger.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { toSharedStorageUrl } from '../../utils/storageUrls.ts';

type Download = { url: string; filename: string };

function getDownload(state: RootState, element: ElementLike): Download | [] {
  if (!getShowDownloadOption(state, getElementId(element) ?? '')) return [];
  if (isImage(element)) return getImageDownload(element, getOriginalImage(element)) ?? [];
  const url = getFileUrl(element);
  return url ? { url, filename: getDownloadName(element, url) } : [];
}

function getDownloadLabel(selected: ElementLike[]) {
  if (!selected.every(isImage)) return 'Download';
  return selected.length === 1 ? 'Download Original Image' : 'Download Original Images';
}

/** What cannot be fetched from here is left to the browser, which also tells the user why it fails. */
const saveDownload = ({ url, filename }: Download) =>
  downloadFile(url, filename, () => {}).catch(() => window.open(url, '_blank', 'noopener'));

export const copyText = (text: string) =>
  navigator.clipboard.writeText(text).catch((error) => logger.error('Failed to copy the link', error));

/** The entries for a selection of nothing but files and images. */
export function getFileMenuEntries(state: RootState, selected: ElementLike[]): ContextMenuRows {
  if (!selected.every((element) => isFile(element) || isImage(element))) return [];
  const downloads = selected.flatMap((element) => getDownload(state, element));

  return [
    downloads.length > 0 && {
      label: getDownloadLabel(selected),
      icon: 'context-menu-download',
      onSelect: () => Promise.all(downloads.map(saveDownload)),
    },
    // A page without TLS has no clipboard of this kind.
    downloads.length === 1 &&
      isFile(selected[0]) &&
      navigator.clipboard && {
        label: 'Copy link to file',
        icon: 'context-menu-link',
        onSelect: () => copyText(toSharedStorageUrl(downloads[0].url)),
      },
  ];
}
