import { lazyView } from '../routing/lazyView.tsx';

export const LoadableComposeModalRoot = lazyView(() => import('./ComposeModalRoot.tsx'), 'ComposeModalRoot');
