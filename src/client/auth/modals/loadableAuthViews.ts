import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableLogin = lazyView(async () => (await import('./login/Login.tsx')).Login);
export const LoadableRegister = lazyView(async () => (await import('./register/Register.tsx')).Register);
export const LoadableAppRegister = lazyView(async () => (await import('./register/AppRegister.tsx')).AppRegister);
