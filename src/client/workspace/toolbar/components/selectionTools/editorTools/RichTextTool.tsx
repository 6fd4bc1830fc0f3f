import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { classNames } from '#client/utils/classNames.ts';
import type { ToolbarItem } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ToolProps } from '../../Tool.tsx';
import { ToolbarTool } from '../../ToolbarTool.tsx';

type RichTextToolProps = Pick<ToolProps, 'isActive' | 'disabled' | 'onClick'> & {
  className?: string;
  item: ToolbarItem;
  iconName: IconName;
  isOpen?: boolean;
};

export const RichTextTool = ({ className, item, iconName, ...props }: RichTextToolProps) => (
  <ToolbarTool
    {...props}
    className={classNames('RichTextTool', className)}
    name={item.name}
    tooltipText={props.isOpen ? undefined : (item.tooltipText ?? item.name)}
    shortcut={item.shortcut}
    preventFocusChange
  >
    <Icon name={iconName} />
  </ToolbarTool>
);
