import { Button, type ButtonProps } from '../../../components/buttons/Button.tsx';
import { Icon } from '../../../components/icons/Icon.tsx';
import type { IconName } from '../../../components/icons/iconSets.ts';

type AiButtonProps = ButtonProps & { iconName?: IconName };

export const AiButton = ({ iconName, children, ...props }: AiButtonProps) => (
  <Button {...props} className="AiButton">
    {iconName && <Icon name={iconName} />}
    {children}
  </Button>
);

export const AiListButton = ({ iconName, children, ...props }: AiButtonProps) => (
  <Button {...props} className="AiListButton">
    <span className="label">{children}</span>
    {iconName && <Icon name={iconName} />}
  </Button>
);
