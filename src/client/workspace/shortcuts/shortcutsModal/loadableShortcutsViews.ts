import { lazyView } from '../../../routing/lazyView.tsx';

export const LoadableShortcutsModal = lazyView(async () => (await import('./ShortcutsModal.tsx')).ShortcutsModal);

export const LoadableRouteShortcutsModal = lazyView(
  async () => (await import('./RouteOpenShortcutsModal.ts')).RouteOpenShortcutsModal,
);
