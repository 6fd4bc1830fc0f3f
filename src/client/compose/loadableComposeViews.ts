import { lazyView } from '../routing/lazyView.tsx';

export const LoadableComposeModalRoot = lazyView(async () => (await import('./ComposeModalRoot.tsx')).ComposeModalRoot);
