import type { ComponentProps } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { Icon } from '../../icons/Icon.tsx';
import './SimpleSelectInput.scss';

type SimpleSelectInputProps = ComponentProps<'select'> & { options?: readonly { id: string; name: string }[] };

export const SimpleSelectInput = ({ options, className, children, ...props }: SimpleSelectInputProps) => (
  <div className={classNames('SimpleSelectInput', className)}>
    <select {...props}>
      {children ??
        options?.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
    </select>
    <div className="arrow-icon-container">
      <Icon name="dropdown-arrow" />
    </div>
  </div>
);
