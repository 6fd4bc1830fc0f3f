import type { ReactNode } from 'react';
import { Button, type ButtonProps } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { classNames } from '#client/utils/classNames.ts';

/** What a click on an entry does, which its icon tells. */
export type AiListButtonType = 'ADVANCE' | 'SUBMIT' | 'AUTO_GENERATE' | 'REFRESH';

const BUTTON_ICONS: Partial<Record<AiListButtonType, IconName>> = {
  AUTO_GENERATE: 'ai-auto',
  REFRESH: 'ai-refresh',
};

const getButtonIconName = (buttonType: AiListButtonType) => BUTTON_ICONS[buttonType];

export const AiButton = ({ iconName, className, children, ...props }: ButtonProps & { iconName?: IconName }) => (
  <Button {...props} className={classNames('AiButton', className)}>
    {iconName && <Icon name={iconName} />}
    {children}
  </Button>
);

type AiListButtonProps = ButtonProps & { buttonType?: AiListButtonType };

export function AiListButton({ buttonType = 'ADVANCE', children, ...props }: AiListButtonProps) {
  const iconName = getButtonIconName(buttonType);
  return (
    <Button {...props} className="AiListButton">
      <span className="label">{children}</span>
      {iconName && <Icon name={iconName} />}
    </Button>
  );
}

export const AiModeHeaderSection = ({ children }: { children: ReactNode }) => (
  <header className="AiModeHeaderSection">{children}</header>
);

export const AiModeHeading = ({ children }: { children: ReactNode }) => <h2 className="AiModeHeading">{children}</h2>;
