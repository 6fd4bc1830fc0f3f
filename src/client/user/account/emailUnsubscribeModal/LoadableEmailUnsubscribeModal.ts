import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableEmailUnsubscribeModal = lazyView(
  async () => (await import('./EmailUnsubscribeModal.tsx')).EmailUnsubscribeModal,
);
