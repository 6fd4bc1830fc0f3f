/*
 * Defines the auth views, login included, that are imported on demand. Each loader awaits its
 * module and picks the component from it, so lazyView receives a component and not a whole module.
 */
import type { ComponentType } from 'react';
import { lazyView } from '../../routing/lazyView.tsx';
import { AuthPending } from './AuthPending.tsx';

/**
 * Infers Props from the loaded component and adds AuthPending as the second argument.
 */
const lazyAuthView = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazyView(load, <AuthPending />);

export const LoadableLogin = lazyAuthView(async () => (await import('./login/Login.tsx')).Login);
export const LoadableRegister = lazyAuthView(async () => (await import('./register/Register.tsx')).Register);
/**
 * Calls lazyView without a second argument, so AuthPending is not passed for this view.
 */
export const LoadableAppRegister = lazyView(async () => (await import('./register/AppRegister.tsx')).AppRegister);
export const LoadableRegisterTerms = lazyAuthView(
  async () => (await import('./register/RegisterTerms.tsx')).RegisterTerms,
);
export const LoadableForgottenPassword = lazyAuthView(
  async () => (await import('./forgottenPassword/ForgottenPasswordModal.tsx')).ForgottenPasswordModal,
);
export const LoadableChangePassword = lazyAuthView(
  async () => (await import('./changePassword/ChangePasswordRoot.tsx')).ChangePasswordRoot,
);
