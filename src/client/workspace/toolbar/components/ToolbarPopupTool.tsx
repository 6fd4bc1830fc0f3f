import { capitalize, kebabCase } from 'es-toolkit';
import type { ReactNode } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { isIconName } from '#client/components/icons/iconSets.ts';
import { PopupTrigger, type PopupTriggerProps } from '#client/components/popupPanel/PopupTrigger.tsx';
import { useClosePopupOnUnmount } from '#client/components/popupPanel/useClosePopupOnUnmount.ts';
import { classNames } from '#client/utils/classNames.ts';
import type { ToolProps } from './Tool.tsx';
import { ToolbarTool } from './ToolbarTool.tsx';

type ToolbarPopupToolProps = Pick<PopupTriggerProps, 'stayActivePredicate' | 'preventFocus' | 'disabled'> & {
  /** Names the tool's class, its standard icon and, without `popupId`, its popup. */
  toolName: string;
  popupId?: string;
  id?: string;
  className?: string;
  /** The class of the button. */
  toolClassName?: string;
  name?: string;
  icon?: ReactNode;
  /** The keys that open the popup. */
  shortcut?: ToolProps['shortcut'];
  /** The popup. It is always drawn, and shows itself while it is open. */
  children: ReactNode;
};

function StandardPopupIcon({ toolName }: { toolName: string }) {
  const iconName = `toolbar-${kebabCase(toolName)}`;
  return isIconName(iconName) && <Icon name={iconName} />;
}

export function ToolbarPopupTool({
  toolName,
  popupId = toolName,
  id,
  className,
  toolClassName,
  name,
  icon,
  shortcut,
  children,
  ...trigger
}: ToolbarPopupToolProps) {
  useClosePopupOnUnmount(popupId);

  return (
    <div id={id} className={classNames('ToolbarPopupTool', `${capitalize(toolName)}Tool`, className)}>
      <PopupTrigger {...trigger} popupId={popupId}>
        {(isOpen) => (
          <ToolbarTool
            className={toolClassName}
            name={name}
            isOpen={isOpen}
            disabled={trigger.disabled}
            tooltipText={shortcut && name}
            shortcut={shortcut}
          >
            {icon ?? <StandardPopupIcon toolName={toolName} />}
          </ToolbarTool>
        )}
      </PopupTrigger>
      {children}
    </div>
  );
}
