import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableDocumentModal = lazyView(() => import('./DocumentModal.tsx'), 'DocumentModal');
