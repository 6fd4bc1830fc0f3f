import { Icon } from '#client/components/icons/Icon.tsx';
import { updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ELEMENT_DISPLAY_MODES } from '#common/elements/elementConstants.ts';
import { isDisplayMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { fileGetMediaPlayerType } from '#common/files/filePreviewUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const { DETAIL_VIEW, ICON_VIEW } = ELEMENT_DISPLAY_MODES;

/** Switches files and documents between an icon and a card. The first selected element decides for all. */
export function DisplayModeTool({ selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const first = selectedElements.first();
  const hasPreview = Boolean(getImage(first) || fileGetMediaPlayerType(first));
  const isActive = isDisplayMode(DETAIL_VIEW, first);
  const changes = { showMedia: !isActive, displayMode: isActive ? ICON_VIEW : DETAIL_VIEW };

  return (
    <ToolbarTool
      className="DisplayModeTool"
      name={hasPreview ? 'Preview' : 'Card View'}
      isActive={isActive}
      onClick={() => dispatch(updateSelectedElements({ selectedElements, changes }))}
    >
      <Icon name={hasPreview ? 'toolbar-image-preview' : 'toolbar-card-view'} />
    </ToolbarTool>
  );
}
