import type { ComponentProps } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { getErrorAttributes } from '../formState.ts';
import './FormInput.scss';

type FormInputProps = ComponentProps<'input'> & { name: string; error?: FieldError };

export const FormInput = ({ name, error, className, ...props }: FormInputProps) => (
  <input
    id={name}
    name={name}
    {...getErrorAttributes(name, error)}
    {...props}
    className={classNames('FormInput', className, { error })}
  />
);
