import type { ReactNode } from 'react';
import { REGISTRATION_ENTRY_POINTS } from '#common/users/userConstants.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import type { ModalProps } from '../../components/modal/Modal.tsx';
import { Modal } from '../../components/modal/Modal.tsx';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { MobileAndTabletComponentSwitch } from '../../structural/MobileComponentSwitch.tsx';
import { classNames } from '../../utils/classNames.ts';
import { AuthFormDisclaimerSection } from '../AuthFormDisclaimerSection.tsx';
import './AuthModal.scss';

/** A box on a desktop, a full sheet on a phone or tablet. */
export const AuthContainer = MobileAndTabletComponentSwitch<ModalProps>(
  Modal,
  lazyView(() => import('./splash/AuthSheet.tsx'), 'AuthSheet'),
);

/** `close` is given to a screen that stands over a board. */
export type AuthScreenProps = Pick<RouteViewProps, 'location' | 'route'> & { close?: () => void };

type AuthModalProps = AuthScreenProps & { className?: string; heading: ReactNode; children: ReactNode };

/** The frame of the sign-in and sign-up screens. Another site must not be able to show them in a frame of its own. */
export function AuthModal({ location, route, close, className, heading, children }: AuthModalProps) {
  const isEmbedded = useAppSelector((state) => isPlatformIframe(getPlatformDetailsSelector(state)));
  if (isEmbedded) return null;

  const entryPoint = location.query[ROUTE_QUERY_KEYS.REGISTRATION_ENTRY_POINT];
  const isMandatory = entryPoint === REGISTRATION_ENTRY_POINTS.PUBLIC_EDIT_REGISTRATION;

  return (
    <AuthContainer
      className={classNames('AuthModal', className)}
      overlay={route.overlay === true}
      close={isMandatory ? undefined : close}
    >
      <div className="logo">
        <Icon name="quorvine-logo-medium" />
      </div>
      {heading}
      {children}
      <AuthFormDisclaimerSection />
    </AuthContainer>
  );
}
