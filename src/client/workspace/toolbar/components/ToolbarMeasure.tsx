import { useEffectEvent, useLayoutEffect, useRef } from 'react';

/** Fills its positioned parent and reports the height, the first time before anything is painted. */
export function ToolbarMeasure({ setAvailableHeight }: { setAvailableHeight: (height: number) => void }) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const report = useEffectEvent(setAvailableHeight);

  useLayoutEffect(() => {
    const node = nodeRef.current;
    if (!node) return;
    report(node.offsetHeight);
    const observer = new ResizeObserver(() => report(node.offsetHeight));
    observer.observe(node);
    return () => observer.disconnect();
  }, []);

  return <div ref={nodeRef} className="ToolbarMeasure" />;
}
