import { Button, type ButtonProps } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { classNames } from '../../utils/classNames.ts';

export const ToastDismissButton = ({ className, ...props }: ButtonProps) => (
  <div className="ToastDismissButton">
    <Button aria-label="Dismiss" {...props} className={classNames('dismiss-button', className)}>
      <Icon name="toast-dismiss" />
    </Button>
  </div>
);
