import { lazyView } from '../../../routing/lazyView.tsx';
import { MobileComponentSwitch } from '../../../structural/MobileComponentSwitch.tsx';

export const LoadableEmailVerificationRequiredModal = lazyView(
  async () => (await import('./EmailVerificationRequiredModal.tsx')).EmailVerificationRequiredModal,
);
export const EmailVerificationSuccessRoot = MobileComponentSwitch(
  lazyView(async () => (await import('./EmailVerificationSuccessModal.tsx')).EmailVerificationSuccessModal),
  lazyView(async () => (await import('./EmailVerificationSuccessSheet.tsx')).EmailVerificationSuccessSheet),
);
export const LoadableEmailVerificationFailureModal = lazyView(
  async () => (await import('./EmailVerificationFailureModal.tsx')).EmailVerificationFailureModal,
);
