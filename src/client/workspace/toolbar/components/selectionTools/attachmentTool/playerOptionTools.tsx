import { Icon } from '#client/components/icons/Icon.tsx';
import { updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ContentKey, MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const createPlayerOptionTool = (key: ContentKey, iconName: 'toolbar-loop' | 'toolbar-autoplay') =>
  function PlayerOptionTool({ item, selectedElements }: ToolViewProps) {
    const dispatch = useAppDispatch();
    const isSet = (element: MaybeElement) => Boolean(getContentField(element, key));
    const isActive = selectedElements.every(isSet);
    // Players that differ first become alike.
    const toggle = () => dispatch(updateSelectedElements({ changes: { [key]: !isSet(selectedElements.first()) } }));

    return (
      <ToolbarTool name={item.name} isActive={isActive} onClick={toggle}>
        <Icon name={iconName} />
      </ToolbarTool>
    );
  };

export const MediaLoopTool = createPlayerOptionTool('mediaPlayerLoop', 'toolbar-loop');
export const MediaAutoplayTool = createPlayerOptionTool('mediaPlayerAutoplay', 'toolbar-autoplay');
