import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';
import { loadOnceServed } from './loadOnceServed.ts';

/** A view whose code is fetched when it is first drawn, or ahead of that by `preload`. */
export function lazyView<Props extends object>(load: () => Promise<ComponentType<Props>>, fallback?: ReactNode) {
  let loadedView: ComponentType<Props> | undefined;

  async function loadView() {
    loadedView ??= await loadOnceServed(load);
    return { default: loadedView };
  }

  const PendingView = lazy(loadView);

  function LazyView(props: Props) {
    // Chosen once: a loaded view is drawn without a flash of the fallback, and a mounted one is never swapped.
    const [View] = useState<ComponentType<Props>>(() => loadedView ?? PendingView);
    return (
      <Suspense fallback={fallback}>
        <View {...props} />
      </Suspense>
    );
  }

  // A failed preload is tried again when the view is drawn, and reaches an error boundary then.
  const preload = () => loadView().catch(() => undefined);

  return Object.assign(LazyView, { preload });
}
