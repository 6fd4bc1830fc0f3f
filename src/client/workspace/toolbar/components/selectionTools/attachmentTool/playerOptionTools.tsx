import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { updateSelectedElements } from '../../../../../element/actions/elementEditActions.ts';
import { getSelectedElements } from '../../../../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const createPlayerOptionTool = (key: string, iconName: 'toolbar-loop' | 'toolbar-autoplay') =>
  function PlayerOptionTool({ item }: ToolViewProps) {
    const dispatch = useAppDispatch();
    const isActive = useAppSelector((state) =>
      getSelectedElements(state).every((element) => Boolean(getContentField(element, key))),
    );
    const toggle = () => dispatch(updateSelectedElements({ changes: { [key]: !isActive } }));

    return (
      <ToolbarTool name={item.name} isActive={isActive} onClick={toggle}>
        <Icon name={iconName} />
      </ToolbarTool>
    );
  };

export const MediaLoopTool = createPlayerOptionTool('mediaPlayerLoop', 'toolbar-loop');
export const MediaAutoplayTool = createPlayerOptionTool('mediaPlayerAutoplay', 'toolbar-autoplay');
