import { toggleCaption } from '#client/components/caption/captionActions.ts';
import { Icon } from '#client/components/icons/Icon.tsx';
import { getSelectedRenderedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { isElementBelowEditableWidth } from '#client/element/utils/elementUtil.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

export function CaptionTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const element = useAppSelector((state) => getSelectedRenderedElements(state).first());

  return (
    <ToolbarTool
      className="CaptionTool"
      name={item.name}
      isActive={Boolean(getShowCaption(element))}
      disabled={isElementBelowEditableWidth({ element })}
      onClick={() => dispatch(toggleCaption())}
      preventFocusChange
    >
      <Icon name="toolbar-caption" />
    </ToolbarTool>
  );
}
