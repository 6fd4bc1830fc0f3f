import { type ComponentType, lazy, type ReactNode, Suspense, use, useEffect, useLayoutEffect, useState } from 'react';
import { KeysHeld, TakesKeyboardContext } from '../utils/keyboard/heldKeys.ts';
import { loadOnceServed } from './loadOnceServed.ts';
import { notePendingView } from './pendingViews.ts';

function Pending({ fallback }: { fallback?: ReactNode }) {
  useLayoutEffect(notePendingView, []);
  return fallback;
}

export type View = (props: never) => ReactNode;
type PropsOf<Type> = Type extends (props: infer Props extends object) => ReactNode ? Props : never;

/** The view of that name, whose code is fetched when it is first drawn, or ahead of that by `preload`. */
export function lazyView<Name extends string, Module extends Record<Name, View>>(
  load: () => Promise<Module>,
  name: Name,
  fallback?: ReactNode,
) {
  type Props = PropsOf<Module[Name]>;
  let loadedView: ComponentType<Props> | undefined;
  let loading: Promise<{ default: ComponentType<Props> }> | undefined;

  async function fetchView() {
    loadedView ??= (await loadOnceServed(load))[name] as unknown as ComponentType<Props>;
    return { default: loadedView };
  }

  /** A board can show the view dozens of times: they all wait for one answer. */
  function loadView() {
    loading ??= fetchView().finally(() => (loading = undefined));
    return loading;
  }

  const PendingView = lazy(loadView);
  const isComing = () => !loadedView;

  function LazyView(props: Props) {
    // The view is chosen once: a loaded one is drawn without a flash of the fallback, and a mounted one never swapped.
    const [LoadedView] = useState<ComponentType<Props>>(() => loadedView ?? PendingView);
    const takesKeyboard = use(TakesKeyboardContext);
    const [, setIsLoaded] = useState(false);

    // React alone would draw the view no sooner than 300 ms after the fallback, however soon the code is there.
    useEffect(() => {
      if (!loadedView) void preload().then(() => setIsLoaded(true));
    }, []);

    const pending = takesKeyboard ? [fallback, <KeysHeld key="keys" isComing={isComing} />] : fallback;
    return (
      <Suspense fallback={<Pending fallback={pending} />}>
        <LoadedView {...props} />
      </Suspense>
    );
  }

  // A failed preload is tried again when the view is drawn, and reaches an error boundary then.
  const preload = () => loadView().catch(() => undefined);

  return Object.assign(LazyView, { preload });
}
