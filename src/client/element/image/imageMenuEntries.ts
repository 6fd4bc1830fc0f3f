import type { ElementLike } from '#common/elements/elementModel.ts';
import { getContentField, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { chooseFiles } from '../../utils/dom/chooseFiles.ts';
import type { MenuContext } from '../../workspace/contextMenu/menuContext.ts';
import { updateSelectedElements } from '../actions/elementEditActions.ts';
import { replaceImageByFile } from './imageActions.ts';

type Context = Pick<MenuContext, 'run'> & { canEdit: boolean };

export function getImageMenuEntries({ canEdit, run }: Context, selected: ElementLike[]): ContextMenuRows {
  if (!selected.every(isImage)) return [];
  const isCropped = !selected.some((image) => getContentField(image, 'showFullAspectRatio'));

  return [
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
