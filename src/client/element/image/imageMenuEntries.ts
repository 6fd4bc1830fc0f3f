import type { ElementLike } from '#common/elements/elementModel.ts';
import { getContentField, getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { chooseFiles } from '../../utils/dom/chooseFiles.ts';
import { saveDownload } from '../../workspace/contextMenu/fileMenuEntries.ts';
import type { MenuContext } from '../../workspace/contextMenu/menuContext.ts';
import { isEditableSelector } from '../../workspace/workspaceSelector.ts';
import { updateSelectedElements } from '../actions/elementEditActions.ts';
import { getShowDownloadOption } from '../file/fileElementUtils.ts';
import { replaceImageByFile } from './imageActions.ts';
import { getImageDownload } from './modal/imageModalUtils.ts';

type Context = Pick<MenuContext, 'state' | 'run'>;

export function getImageMenuEntries({ state, run }: Context, selected: ElementLike[]): ContextMenuRows {
  if (!selected.every(isImage)) return [];
  const canEdit = isEditableSelector(state);
  const isCropped = !selected.some((image) => getContentField(image, 'showFullAspectRatio'));
  const downloads = selected
    .filter((image) => getShowDownloadOption(state, getElementId(image) ?? ''))
    .flatMap((image) => getImageDownload(getImage(image)) ?? []);

  return [
    downloads.length > 0 && {
      label: downloads.length === 1 ? 'Download Original Image' : 'Download Original Images',
      icon: 'context-menu-download',
      onSelect: () => Promise.all(downloads.map(saveDownload)),
    },
    canEdit &&
      selected.length === 1 && {
        label: 'Replace image',
        icon: 'context-menu-upload',
        onSelect: () => chooseFiles(([file]) => file && run(replaceImageByFile(selected[0], file))),
      },
    canEdit &&
      selected.some((image) => !getImage(image)?.transparent || getContentField(image, 'showBackground')) && {
        label: 'Crop Image to Fit Dot Grid',
        icon: 'context-menu-crop',
        active: isCropped,
        onSelect: () => run(updateSelectedElements({ changes: { showFullAspectRatio: isCropped } })),
      },
  ];
}
