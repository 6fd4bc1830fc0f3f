import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getFile } from '#common/elements/utils/elementPropertyUtils.ts';
import { isFile } from '#common/elements/utils/elementTypeUtils.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { downloadFile } from '../../element/attachments/downloadFile.ts';
import { getFileUrl, getShowDownloadOption } from '../../element/file/fileElementUtils.ts';
import { logger } from '../../logger/logger.ts';
import type { RootState } from '../../store/storeTypes.ts';

type Download = { url: string; filename: string };

function getDownload(state: RootState, element: ElementLike): Download | [] {
  const url = isFile(element) && getShowDownloadOption(state, getElementId(element) ?? '') && getFileUrl(element);
  return url ? { url, filename: getFile(element)?.filename ?? 'File' } : [];
}

/** What cannot be fetched from here is left to the browser, which also tells the user why it fails. */
export const saveDownload = ({ url, filename }: Download) =>
  downloadFile(url, filename, () => {}).catch(() => window.open(url, '_blank', 'noopener'));

export const copyText = (text: string) =>
  navigator.clipboard.writeText(text).catch((error) => logger.error('Failed to copy the link', error));

/** For a selection of nothing but files. */
export function getFileMenuEntries(state: RootState, selected: ElementLike[]): ContextMenuRows {
  const downloads = selected.flatMap((element) => getDownload(state, element));
  if (downloads.length < selected.length) return [];

  return [
    { label: 'Download', icon: 'context-menu-download', onSelect: () => Promise.all(downloads.map(saveDownload)) },
    // A page without TLS has no clipboard of this kind.
    downloads.length === 1 &&
      navigator.clipboard && {
        label: 'Copy link to file',
        icon: 'context-menu-link',
        onSelect: () => copyText(new URL(downloads[0].url, location.href).href),
      },
  ];
}
