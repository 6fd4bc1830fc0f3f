import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableDocumentModal = lazyView(() => import('./DocumentModal.tsx'), 'DocumentModal');
