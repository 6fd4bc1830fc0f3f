/*
 * Defines auth views whose modules are imported on demand. Each entry pairs an import with the
 * name of the export to show, which the types check against the module.
 */
import { lazyView } from '../../routing/lazyView.tsx';
import { lazyAuthView } from './lazyAuthView.tsx';

export const LoadableRegister = lazyAuthView(() => import('./register/Register.tsx'), 'Register');
/**
 * Uses lazyView directly and so goes without the AuthPending element.
 */
export const LoadableAppRegister = lazyView(() => import('./register/AppRegister.tsx'), 'AppRegister');
export const LoadableRegisterTerms = lazyAuthView(() => import('./register/RegisterTerms.tsx'), 'RegisterTerms');
export const LoadableForgottenPassword = lazyAuthView(
  () => import('./forgottenPassword/ForgottenPasswordModal.tsx'),
  'ForgottenPasswordModal',
);
export const LoadableChangePassword = lazyAuthView(
  () => import('./changePassword/ChangePasswordRoot.tsx'),
  'ChangePasswordRoot',
);
