import { Icon } from '#client/components/icons/Icon.tsx';
import { updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { navigateToElement } from '#client/routing/navigationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getImage, getMedia, getShowMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

function hasPlayer(link: ImQVElement) {
  const { html, url } = getMedia(link) ?? {};
  return Boolean(html || url);
}

/** Shows or hides the pictures and players of links. The first selected one decides for all. */
export function MediaTool({ selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isActive = Boolean(getShowMedia(selectedElements.first()));
  const isPreview = selectedElements.some(hasPlayer);
  if (!selectedElements.every((link) => hasPlayer(link) || Boolean(getImage(link)))) return null;

  return (
    <ToolbarTool
      name={isPreview ? 'Preview' : 'Image'}
      isActive={isActive}
      onClick={() => dispatch(updateSelectedElements({ selectedElements, changes: { showMedia: !isActive } }))}
    >
      <Icon name={isPreview ? 'toolbar-media-preview' : 'toolbar-image-preview'} />
    </ToolbarTool>
  );
}

export function ImageEditTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const elementId = getElementId(selectedElements.first()) ?? '';

  return (
    <ToolbarTool
      name={item.name}
      onClick={() => dispatch(navigateToElement({ elementId, params: { 'editing-image': true } }))}
    >
      <Icon name="toolbar-image-edit" />
    </ToolbarTool>
  );
}
