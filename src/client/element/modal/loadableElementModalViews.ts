import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableElementModal = lazyView(async () => (await import('./ElementModal.tsx')).ElementModal);

export const LoadableElementModalPreview = lazyView(
  async () => (await import('./ElementModalPreview.tsx')).ElementModalPreview,
);
