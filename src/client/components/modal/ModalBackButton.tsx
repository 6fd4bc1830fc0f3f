import { navigateBack } from '../../routing/routingActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { Button } from '../buttons/Button.tsx';
import { Icon } from '../icons/Icon.tsx';
import './modalButtons.scss';

type ModalBackButtonProps = { className?: string; title?: string; onClick?: () => void };

export function ModalBackButton({ className, title = 'Back', onClick }: ModalBackButtonProps) {
  const dispatch = useAppDispatch();
  return (
    <Button
      className={classNames('ModalBackButton', className)}
      onClickFn={onClick ?? (() => dispatch(navigateBack()))}
    >
      <Icon name="chevron-left" /> {title}
    </Button>
  );
}
