/*
 * Draws the bare activity mark, whose `ref` lets visibility be watched.
 */
import type { Ref } from 'react';
import './activityIndicators.scss';

export const ActivityDot = ({ ref }: { ref?: Ref<HTMLDivElement> }) => (
  <div ref={ref} className="ActivityDot" role="img" aria-label="New activity" />
);
