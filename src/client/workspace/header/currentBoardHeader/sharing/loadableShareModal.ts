import { lazyView } from '../../../../routing/lazyView.tsx';

export const LoadableShareModal = lazyView(() => import('./ShareModal.tsx'), 'ShareModal');
