import { lazyView } from '../../../../routing/lazyView.tsx';

export const LoadableShareModal = lazyView(async () => (await import('./ShareModal.tsx')).ShareModal);
