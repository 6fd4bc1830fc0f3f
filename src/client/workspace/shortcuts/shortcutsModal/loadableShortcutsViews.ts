import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableShortcutsModal = lazyView(() => import('./ShortcutsModal.tsx'), 'ShortcutsModal');

export const LoadableRouteShortcutsModal = lazyView(
  () => import('./RouteOpenShortcutsModal.ts'),
  'RouteOpenShortcutsModal',
);
