import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { IconLight } from '../icons/Icon.tsx';
import type { IconName } from '../icons/iconSets.ts';
import './FormPrimaryMessage.scss';

type FormPrimaryMessageProps = {
  show?: boolean;
  icon?: IconName;
  message?: ReactNode;
  className?: string;
  children?: ReactNode;
};

function FormPrimaryMessage({ show, icon, message, className, children }: FormPrimaryMessageProps) {
  if (!show) return null;
  return (
    <div className={classNames('FormPrimaryMessage', className, { 'has-icon': icon })} role="alert">
      {icon && <IconLight name={icon} />}
      <div>
        {message}
        {children}
      </div>
    </div>
  );
}

export const PrimaryErrorMessage = ({ icon = 'cross-small', ...props }: Omit<FormPrimaryMessageProps, 'className'>) => (
  <FormPrimaryMessage {...props} icon={icon} className="PrimaryErrorMessage" />
);
