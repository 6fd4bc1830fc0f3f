import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableLineContainer = lazyView(() => import('./LineContainer.tsx'), 'LineContainer');

// These two views show a line that is about to be made. It must not vanish at the drop while its own is fetched.

export const LoadableLinePresentationalWrapper = lazyView(async () => {
  void LoadableLineContainer.preload();
  return import('./LinePresentationalWrapper.tsx');
}, 'LinePresentationalWrapper');

export const LoadableQuickLineCreationTool = lazyView(async () => {
  void LoadableLineContainer.preload();
  return import('./quickLine/QuickLineCreationTool.tsx');
}, 'QuickLineCreationTool');
