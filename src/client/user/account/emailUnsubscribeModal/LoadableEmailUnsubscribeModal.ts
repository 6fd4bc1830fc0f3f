import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableEmailUnsubscribeModal = lazyView(
  () => import('./EmailUnsubscribeModal.tsx'),
  'EmailUnsubscribeModal',
);
