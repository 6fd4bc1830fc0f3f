/*
 * Lays out an account screen as logo, heading and the caller's content, inside the container that
 * suits the device. It keeps no state of its own.
 */
import type { ReactNode } from 'react';
import { Icon } from '../../components/icons/Icon.tsx';
import type { IconName } from '../../components/icons/iconSets.ts';
import { classNames } from '../../utils/classNames.ts';
import { AuthContainer } from './AuthModal.tsx';

/**
 * `className` is added to the fixed classes and does not replace them, so a screen can adjust its
 * own look and keep the shared one.
 */
type AccountScreenProps = { className?: string; heading: string; icon?: IconName; children: ReactNode };

/** The frame of the screens for passwords, invitations and mail addresses. */
export const AccountScreen = ({ className, heading, icon, children }: AccountScreenProps) => (
  <AuthContainer className={classNames('AuthModal AccountScreen', className)}>
    <div className="logo">
      <Icon name="quorvine-logo-medium" />
    </div>
    <h2 className="with-icon">
      {icon && <Icon name={icon} />}
      {heading}
    </h2>
    {children}
  </AuthContainer>
);
