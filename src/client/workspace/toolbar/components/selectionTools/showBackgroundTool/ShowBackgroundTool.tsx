import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { updateSelectedElements } from '../../../../../element/actions/elementEditActions.ts';
import { getAttachment } from '../../../../../element/attachments/attachmentsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import type { RootState } from '../../../../../store/storeTypes.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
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
