import { lazyView } from '../../routing/lazyView.tsx';

export const LazyLineContainer = lazyView(async () => (await import('./LineContainer.tsx')).LineContainer);

// Both show a line that is about to be made. It must not vanish at the drop while its own view is fetched.

export const LazyLinePresentationalWrapper = lazyView(async () => {
  void LazyLineContainer.preload();
  return (await import('./LinePresentationalWrapper.tsx')).LinePresentationalWrapper;
});

export const LazyQuickLineCreationTool = lazyView(async () => {
  void LazyLineContainer.preload();
  return (await import('./quickLine/QuickLineCreationTool.tsx')).QuickLineCreationTool;
});
