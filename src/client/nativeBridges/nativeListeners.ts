import type { NativeListenerHandle } from '../platform/nativePlugins.ts';
import type { AppStore } from '../store/createAppStore.ts';

/** Joins one native service to the store. It answers the listeners that it has added; a missing plugin adds none. */
export type NativeBridge = (store: AppStore) => (Promise<NativeListenerHandle> | undefined)[];

/** Answers the function that removes their listeners. */
export function attachBridges(store: AppStore, bridges: readonly NativeBridge[]) {
  const listeners = bridges.flatMap((bridge) => bridge(store));
  return () => {
    for (const listener of listeners) void listener?.then((handle) => handle.remove());
  };
}
