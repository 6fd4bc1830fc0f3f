import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableShareModal = lazyView(() => import('./ShareModal.tsx'), 'ShareModal');
