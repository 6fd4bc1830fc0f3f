import type { ChangeEvent, ComponentProps, ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { getErrorAttributes } from '../formState.ts';
import { Checkbox } from './Checkbox.tsx';
import './CheckboxInput.scss';

type CheckboxInputProps = Omit<ComponentProps<'input'>, 'onChange'> & {
  name: string;
  /** Gets the new state, whether the box, its label or the keyboard changed it. */
  onChange: (checked: boolean) => void;
  /** Usually a label element that is tied to `name`. */
  label?: ReactNode;
  error?: FieldError;
};

export function CheckboxInput({
  name,
  checked = false,
  onChange,
  label,
  error,
  className,
  ...props
}: CheckboxInputProps) {
  const { disabled } = props;
  return (
    <div className={classNames('CheckboxInput', className, { error, disabled })}>
      <Checkbox checked={checked} error={!!error} onClick={disabled ? undefined : () => onChange(!checked)} />
      <input
        {...getErrorAttributes(name, error)}
        {...props}
        id={name}
        name={name}
        type="checkbox"
        className="CheckboxHiddenInput"
        checked={checked}
        onChange={(event: ChangeEvent<HTMLInputElement>) => onChange(event.target.checked)}
      />
      {label}
    </div>
  );
}
