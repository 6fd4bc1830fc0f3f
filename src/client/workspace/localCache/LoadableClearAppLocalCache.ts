import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableClearAppLocalCache = lazyView(() => import('./ClearAppLocalCache.ts'), 'ClearAppLocalCache');
