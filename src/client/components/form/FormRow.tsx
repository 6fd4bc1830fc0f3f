import { Children, type ReactNode } from 'react';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { FieldValidationMessages } from './FieldValidationMessages.tsx';
import { getFieldMessageId } from './formState.ts';
import './FormRow.scss';

type FormRowProps = {
  className?: string;
  label?: string;
  /** The id of the input that the label belongs to. */
  name: string;
  error?: FieldError;
  errors?: (FieldError | undefined)[];
  HelperElement?: ReactNode;
  children: ReactNode;
};

export function FormRow({ className, label, name, error, errors = [], HelperElement, children }: FormRowProps) {
  const messages = [error, ...errors].map((entry, position) => ({ entry, position }));
  return (
    <div className={classNames('form-row', className)}>
      <div className="field-info">
        <label className="field-label" htmlFor={name}>
          {label}
        </label>
        {messages.map(({ entry, position }) => (
          <FieldValidationMessages
            key={position}
            id={position === 0 ? getFieldMessageId(name) : undefined}
            sanitisedError={entry}
          />
        ))}
      </div>
      <div className="field-row">
        {Children.map(children, (child) => child && <div className="field">{child}</div>)}
      </div>
      {HelperElement && <div className="field-helper">{HelperElement}</div>}
    </div>
  );
}
