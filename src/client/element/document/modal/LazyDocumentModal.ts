import { lazyView } from '../../../routing/lazyView.tsx';

export const LazyDocumentModal = lazyView(async () => (await import('./DocumentModal.tsx')).DocumentModal);
