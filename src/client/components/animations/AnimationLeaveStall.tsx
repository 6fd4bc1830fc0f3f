import { cloneElement, type ReactElement, useEffect, useState } from 'react';

type AnimationLeaveStallProps = {
  delay?: number;
  children?: ReactElement<{ forceLeave?: boolean }> | null | false;
};

/** Keeps a child that is gone for `delay` milliseconds, with `forceLeave` set, so that it can animate out. */
export function AnimationLeaveStall({ delay = 0, children }: AnimationLeaveStallProps) {
  const [lastChild, setLastChild] = useState(children);
  if (children && children !== lastChild) setLastChild(children);
  const isLeaving = !children && !!lastChild;

  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => setLastChild(null), delay);
    return () => clearTimeout(timer);
  }, [isLeaving, delay]);

  return children || (lastChild && cloneElement(lastChild, { forceLeave: true }));
}
