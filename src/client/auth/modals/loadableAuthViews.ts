import { lazyView } from '../../routing/lazyView.tsx';
import { lazyAuthView } from './lazyAuthView.tsx';

export const LoadableRegister = lazyAuthView(async () => (await import('./register/Register.tsx')).Register);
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
