import { Icon } from '../../../../../components/icons/Icon.tsx';
import type { IconName } from '../../../../../components/icons/iconSets.ts';
import type { ToolbarItem } from '../../../toolbarTypes.ts';
import type { ToolProps } from '../../Tool.tsx';
import { ToolbarTool } from '../../ToolbarTool.tsx';

type RichTextToolProps = Pick<ToolProps, 'isActive' | 'disabled' | 'onClick'> & {
  item: ToolbarItem;
  iconName: IconName;
  isOpen?: boolean;
};

export const RichTextTool = ({ item, iconName, ...props }: RichTextToolProps) => (
  <ToolbarTool
    {...props}
    className="RichTextTool"
    name={item.name}
    tooltipText={props.isOpen ? undefined : (item.tooltipText ?? item.name)}
    shortcut={item.shortcut}
    preventFocusChange
  >
    <Icon name={iconName} />
  </ToolbarTool>
);
