import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableEmailUnsubscribeModal = lazyView(
  () => import('./EmailUnsubscribeModal.tsx'),
  'EmailUnsubscribeModal',
);
