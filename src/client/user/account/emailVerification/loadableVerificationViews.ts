import { lazyView } from '#client/routing/lazyView.tsx';
import { MobileComponentSwitch } from '#client/structural/MobileComponentSwitch.tsx';

export const LoadableEmailVerificationRequiredModal = lazyView(
  () => import('./EmailVerificationRequiredModal.tsx'),
  'EmailVerificationRequiredModal',
);
export const EmailVerificationSuccessRoot = MobileComponentSwitch(
  lazyView(() => import('./EmailVerificationSuccessModal.tsx'), 'EmailVerificationSuccessModal'),
  lazyView(() => import('./EmailVerificationSuccessSheet.tsx'), 'EmailVerificationSuccessSheet'),
);
export const LoadableVerifyEmailModal = lazyView(() => import('./VerifyEmailModal.tsx'), 'VerifyEmailModal');
export const LoadableEmailVerificationFailureModal = lazyView(
  () => import('./EmailVerificationFailureModal.tsx'),
  'EmailVerificationFailureModal',
);
