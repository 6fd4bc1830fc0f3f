import type { ChangeEventHandler, ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { ToggleButton, type ToggleButtonProps } from './ToggleButton.tsx';
import './ToggleInput.scss';

type ToggleInputProps = ToggleButtonProps & {
  onChange: ChangeEventHandler<HTMLInputElement>;
  value?: string | number;
  label?: ReactNode;
  disabled?: boolean;
  error?: boolean;
  inputId?: string;
  className?: string;
};

export function ToggleInput(props: ToggleInputProps) {
  const { active = false, onChange, value = 1, label, disabled, error, inputId, className, ...transition } = props;
  return (
    <label className={classNames('ToggleInput', className, { disabled, error })}>
      <input
        id={inputId}
        className="checkbox"
        type="checkbox"
        role="switch"
        aria-checked={active}
        checked={active}
        value={value}
        disabled={disabled}
        onChange={onChange}
      />
      <ToggleButton {...transition} active={active} />
      <span className="text">{label}</span>
    </label>
  );
}
