import { type RefObject, useEffect, useRef } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { MarqueeRect, MarqueeStart } from './selectionMarqueeUtils.ts';
import './SelectionMarquee.scss';

type SelectionMarqueeProps = {
  /** Where a press may start a marquee. The rectangle is drawn from its corner. */
  surfaceRef: RefObject<HTMLElement | null>;
  /** Answers the function that ends the marquee, or nothing for a press that starts none. */
  start: (surface: HTMLElement, marquee: MarqueeStart) => (() => void) | undefined;
  setSelectionMarqueeActive: (isActive: boolean) => void;
};

/** The rectangle is styled by hand, so that following the pointer redraws no view. */
export function SelectionMarquee({ surfaceRef, start, setSelectionMarqueeActive }: SelectionMarqueeProps) {
  const store = useAppStore();
  const startRef = useUpdatedRef(start);
  const rectRef = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const style = rectRef.current?.style;
    const surface = surfaceRef.current;
    if (!style || !surface) return undefined;
    let stop: (() => void) | undefined;

    const draw = ({ left, top, width, height }: MarqueeRect) => {
      style.cssText = `display: block; left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`;
    };

    const setActive = (isActive: boolean) => {
      style.cssText = '';
      setSelectionMarqueeActive(isActive);
    };

    const handleMouseDown = (press: MouseEvent) => {
      if (press.button !== 0 || press.defaultPrevented) return;
      stop?.();
      stop = startRef.current(surface, { press, store, setActive, draw });
    };

    surface.addEventListener('mousedown', handleMouseDown);
    return () => {
      surface.removeEventListener('mousedown', handleMouseDown);
      stop?.();
    };
  }, [store, surfaceRef, startRef, setSelectionMarqueeActive]);

  return <div ref={rectRef} className="SelectionMarquee" />;
}
