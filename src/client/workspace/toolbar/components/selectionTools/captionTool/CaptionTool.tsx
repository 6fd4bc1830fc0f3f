import { getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { toggleCaption } from '../../../../../components/caption/captionActions.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { getSelectedRenderedElements } from '../../../../../element/selection/selectedElementsSelector.ts';
import { isElementBelowEditableWidth } from '../../../../../element/utils/elementUtil.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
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
