import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableClearAppLocalCache = lazyView(
  async () => (await import('./ClearAppLocalCache.ts')).ClearAppLocalCache,
);
