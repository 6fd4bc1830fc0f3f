import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableEmailVerificationRequiredModal = lazyView(
  async () => (await import('./EmailVerificationRequiredModal.tsx')).EmailVerificationRequiredModal,
);
export const LoadableEmailVerificationSuccessModal = lazyView(
  async () => (await import('./EmailVerificationSuccessModal.tsx')).EmailVerificationSuccessModal,
);
export const LoadableEmailVerificationFailureModal = lazyView(
  async () => (await import('./EmailVerificationFailureModal.tsx')).EmailVerificationFailureModal,
);
