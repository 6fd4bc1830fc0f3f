import type { Ref } from 'react';

/** One reference that fills several. With `skipNullRef` they keep their last node when the view goes away. */
export const multiRef =
  <T>(refs: readonly (Ref<T> | undefined)[], { skipNullRef = false } = {}) =>
  (node: T | null) => {
    if (node === null && skipNullRef) return;
    for (const ref of refs) {
      if (typeof ref === 'function') ref(node);
      else if (ref) ref.current = node;
    }
  };
