import { Icon } from '#client/components/icons/Icon.tsx';
import { updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { getAttachment } from '#client/element/attachments/attachmentsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

/** Until the picture is stored, the file that is being uploaded tells. */
function hasTransparency(state: RootState, element: ImQVElement) {
  const image = getImage(element);
  return image ? image.transparent : propIn(['data', 'transparent'], getAttachment(state, getElementId(element) ?? ''));
}

/** The tool of pictures with transparent parts. It is lit while the board shows through them. */
export function ShowBackgroundTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isOffered = useAppSelector((state) => selectedElements.some((each) => Boolean(hasTransparency(state, each))));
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
