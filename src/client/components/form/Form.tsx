import type { ComponentProps } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './Form.scss';

export const Form = ({ className, ...props }: ComponentProps<'form'>) => (
  <form {...props} className={classNames('Form', className)} />
);
