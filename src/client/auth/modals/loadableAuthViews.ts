import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableLogin = lazyView(async () => (await import('./login/Login.tsx')).Login);
export const LoadableRegister = lazyView(async () => (await import('./register/Register.tsx')).Register);
export const LoadableAppRegister = lazyView(async () => (await import('./register/AppRegister.tsx')).AppRegister);
export const LoadableRegisterTerms = lazyView(async () => (await import('./register/RegisterTerms.tsx')).RegisterTerms);
export const LoadableForgottenPassword = lazyView(
  async () => (await import('./forgottenPassword/ForgottenPasswordModal.tsx')).ForgottenPasswordModal,
);
export const LoadableChangePassword = lazyView(
  async () => (await import('./changePassword/ChangePasswordRoot.tsx')).ChangePasswordRoot,
);
