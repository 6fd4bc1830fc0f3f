import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableElementModal = lazyView(() => import('./ElementModal.tsx'), 'ElementModal');

export const LoadableElementModalPreview = lazyView(() => import('./ElementModalPreview.tsx'), 'ElementModalPreview');
