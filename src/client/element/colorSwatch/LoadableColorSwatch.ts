import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableColorSwatch = lazyView(() => import('./ColorSwatch.tsx'), 'ColorSwatch');
