import { classNames } from '../../utils/classNames.ts';
import { Button, type ButtonProps } from '../buttons/Button.tsx';
import { Icon } from '../icons/Icon.tsx';
import './SearchClearButton.scss';

type SearchClearButtonProps = Pick<ButtonProps, 'onClick' | 'onMouseDown' | 'aria-label'> & {
  show?: boolean;
  canClear?: boolean;
};

export function SearchClearButton({ show, canClear, ...handlers }: SearchClearButtonProps) {
  if (!show) return null;
  return (
    <Button
      className={classNames('SearchClearButton', { clear: canClear })}
      aria-label={canClear ? 'Clear search' : 'Search'}
      tabIndex={canClear ? 0 : -1}
      {...handlers}
    >
      <Icon name={canClear ? 'search-clear' : 'search-magnifying-glass'} />
    </Button>
  );
}
