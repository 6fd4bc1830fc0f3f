import { type RefObject, useEffect } from 'react';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { currentlyVisibleElementsSingleton } from './currentlyVisibleElementsSingleton.ts';
import type { ObserverRootOptions } from './observerRootOptions.ts';
import { observeVisibility } from './observeVisibility.ts';

type Options = {
  elementId: string;
  enable: boolean;
  observerRootOptions: ObserverRootOptions;
  /** Lets the browser skip the node's contents while it is far from view. */
  setContentVisibility: boolean;
  onVisibilityChange?: (isVisible: boolean) => void;
};

export function useElementContentVisibility(nodeRef: RefObject<HTMLElement | null>, options: Options) {
  const { elementId, enable, observerRootOptions, setContentVisibility } = options;
  const onVisibilityChange = useUpdatedRef(options.onVisibilityChange);

  useEffect(() => {
    const node = nodeRef.current;
    if (!enable || !node || typeof IntersectionObserver === 'undefined') return undefined;

    const stopObserving = observeVisibility(node, observerRootOptions, (isVisible) => {
      // While the code of its view is loading, the node is empty: skipped, it would keep that height.
      const isDrawn = isVisible || !node.hasChildNodes();
      if (setContentVisibility) node.style.setProperty('content-visibility', isDrawn ? 'visible' : 'auto');
      currentlyVisibleElementsSingleton.updateVisibility(elementId, isVisible);
      onVisibilityChange.current?.(isVisible);
    });

    return () => {
      stopObserving();
      node.style.removeProperty('content-visibility');
      currentlyVisibleElementsSingleton.remove(elementId);
    };
  }, [nodeRef, elementId, enable, observerRootOptions, setContentVisibility, onVisibilityChange]);
}
