import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLink } from '#common/elements/utils/elementTypeUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { copyText } from '../../workspace/contextMenu/fileMenuEntries.ts';
import type { MenuContext } from '../../workspace/contextMenu/menuContext.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { fetchLinkPreview, LINK_URL_EDITOR_KEY } from './linkActions.ts';

export function getLinkMenuEntries(
  { canEdit, run }: Pick<MenuContext, 'run'> & { canEdit: boolean },
  single: ElementLike | undefined,
): ContextMenuRows {
  const [id, address] = [getElementId(single), getUrl(single)];
  if (!isLink(single) || !id || !address) return [];
  const url = toLinkUrl(address);

  return [
    !!url && {
      label: 'Open in new tab',
      icon: 'context-menu-open',
      onSelect: () => window.open(url, '_blank', 'noopener'),
    },
    !!url &&
      navigator.clipboard && { label: 'Copy link address', icon: 'context-menu-link', onSelect: () => copyText(url) },
    canEdit && {
      label: 'Edit link address',
      icon: 'edit',
      onSelect: () => run(editElement({ id, editorKey: LINK_URL_EDITOR_KEY })),
    },
    canEdit &&
      !!url && {
        label: 'Refresh preview',
        icon: 'context-menu-refresh',
        onSelect: () => run(fetchLinkPreview(id, address, { isRefresh: true })),
      },
  ];
}
