/*
 * Remembers the element a portal has put into the div, and puts it back when an update finds the
 * div empty.
 */
import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { classNames } from '../../utils/classNames.ts';

/** A portal's target that shows its last content for one more update after the portal has emptied. */
export function StickyPortalMount({ className, ...props }: Omit<ComponentProps<'div'>, 'children' | 'ref'>) {
  const blockRef = useRef<HTMLDivElement>(null);
  const kept = useRef<{ child: Element | null; isPutBack: boolean }>({ child: null, isPutBack: false });

  // Without a dependency list this runs after each render, as no prop tells when the portal's
  // content changes.
  useLayoutEffect(() => {
    const block = blockRef.current;
    const { child, isPutBack } = kept.current;
    if (block?.firstElementChild) {
      // The old child goes first, so that the next line reads the portal's new element, or null.
      if (isPutBack) child?.remove();
      kept.current = { child: block.firstElementChild, isPutBack: false };
    } else if (child) {
      block?.append(child);
      kept.current.isPutBack = true;
    }
  });

  return <div {...props} ref={blockRef} className={classNames('StickyPortalMount', className)} />;
}
