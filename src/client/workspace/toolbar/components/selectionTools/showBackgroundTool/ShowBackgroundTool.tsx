import { Icon } from '#client/components/icons/Icon.tsx';
import { updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { getAttachment } from '#client/element/attachments/attachmentsSelector.ts';
import { getIsTransparent } from '#client/element/image/imageElementUtils.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const hasTransparency = (state: RootState, element: ImQVElement) =>
  getIsTransparent({ element, attachment: getAttachment(state, getElementId(element) ?? '') });

/** The tool of pictures with transparent parts. It is lit while the board shows through them. */
export function ShowBackgroundTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isOffered = useAppSelector((state) => selectedElements.some((each) => hasTransparency(state, each)));
  const showsThrough = !getContentField(selectedElements.first(), 'showBackground');
  if (!isOffered) return null;

  return (
    <ToolbarTool
      className="ShowBackgroundTool"
      name={item.name}
      tooltipText={item.tooltipText}
      isActive={showsThrough}
      onClick={() => dispatch(updateSelectedElements({ selectedElements, changes: { showBackground: showsThrough } }))}
    >
      <Icon name="toolbar-transparent" />
    </ToolbarTool>
  );
}
