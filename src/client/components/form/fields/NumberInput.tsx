import type { ComponentProps } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { Button } from '../../buttons/Button.tsx';
import { Icon } from '../../icons/Icon.tsx';
import './NumberInput.scss';

type NumberInputProps = Omit<ComponentProps<'input'>, 'value' | 'onChange'> & {
  value?: number | string;
  minValue?: number;
  maxValue?: number;
  /** Gets the text when it is typed, and a number from the step buttons. */
  onChange: (value: number | string) => void;
  onIncrease?: () => void;
  onDecrease?: () => void;
  showButtons?: boolean;
};

export function NumberInput(props: NumberInputProps) {
  const { value, minValue, maxValue, onChange, onIncrease, onDecrease, showButtons, className, ...inputProps } = props;
  const number = Number(value);

  function increase() {
    if (Number.isNaN(number)) onChange(0);
    else if (number < (maxValue ?? Infinity)) onChange(number + 1);
  }

  function decrease() {
    if (number > (minValue ?? -Infinity)) onChange(number - 1);
  }

  // The arrow keys step the input itself, so the buttons are no stops for the keyboard.
  const stepButton = { tabIndex: -1, disabled: inputProps.disabled };
  return (
    <div className={classNames('NumberInput', { disabled: inputProps.disabled })}>
      <input
        {...inputProps}
        type="number"
        className={classNames('number-input', className)}
        value={value ?? ''}
        min={minValue}
        max={maxValue}
        onChange={(event) => onChange(event.target.value)}
      />
      {showButtons && (
        <div className="number-input-buttons">
          <Button {...stepButton} className="up-button" aria-label="Increase" onClickFn={onIncrease ?? increase}>
            <Icon name="button-toggle-top" />
          </Button>
          <Button {...stepButton} className="down-button" aria-label="Decrease" onClickFn={onDecrease ?? decrease}>
            <Icon name="button-toggle-down" />
          </Button>
        </div>
      )}
    </div>
  );
}
