/*
 * Lays out a password screen as logo, heading and the caller's content, inside the container that
 * suits the device.
 */
import type { ReactNode } from 'react';
import { Icon } from '../../components/icons/Icon.tsx';
import type { IconName } from '../../components/icons/iconSets.ts';
import { AuthContainer } from './AuthModal.tsx';

/**
 * Without an `icon`, the heading shows its text alone. The content comes from `children`, which
 * hold any form and its state.
 */
type AccountModalProps = { heading: string; icon?: IconName; children: ReactNode };

/** The frame of the screens that reset a password. */
export const AccountModal = ({ heading, icon, children }: AccountModalProps) => (
  <AuthContainer className="AuthModal AccountModal">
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
