import { sumBy } from 'es-toolkit';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import type { Arrangement } from './arrangementConstants.ts';

/** What a rectangle covers along one axis. */
type Span = { start: number; size: number };

/** Answers where each span is to start. */
type ArrangeSpans = (spans: Span[]) => number[];

function getExtent(spans: Span[]): Span {
  const start = Math.min(...spans.map((span) => span.start));
  return { start, size: Math.max(...spans.map((span) => span.start + span.size)) - start };
}

/** `share` runs from 0, the start of what they cover together, to 1, its end. */
const alignAt =
  (share: number): ArrangeSpans =>
  (spans) => {
    const extent = getExtent(spans);
    return spans.map(({ size }) => extent.start + share * (extent.size - size));
  };

/** Equal gaps, in the order of their middles. The two outermost stay where they are. */
const distribute: ArrangeSpans = (spans) => {
  const ordered = spans.toSorted((a, b) => a.start + a.size / 2 - (b.start + b.size / 2));
  const [first, last] = [ordered[0], ordered[ordered.length - 1]];
  const gap = (last.start + last.size - first.start - sumBy(spans, ({ size }) => size)) / (spans.length - 1);

  const starts = new Map<Span, number>();
  let next = first.start;
  for (const span of ordered) {
    starts.set(span, next);
    next += span.size + gap;
  }
  return spans.map((span) => starts.get(span) ?? span.start);
};

const ARRANGEMENTS: Record<Arrangement, { axis: 'x' | 'y'; arrange: ArrangeSpans }> = {
  LEFT: { axis: 'x', arrange: alignAt(0) },
  CENTER_HORIZ: { axis: 'x', arrange: alignAt(0.5) },
  RIGHT: { axis: 'x', arrange: alignAt(1) },
  TOP: { axis: 'y', arrange: alignAt(0) },
  CENTER_VERT: { axis: 'y', arrange: alignAt(0.5) },
  BOTTOM: { axis: 'y', arrange: alignAt(1) },
  HORIZONTAL: { axis: 'x', arrange: distribute },
  VERTICAL: { axis: 'y', arrange: distribute },
};

/** With fewer elements there is nothing to arrange. */
export const getLeastCount = (arrangement: Arrangement) => (ARRANGEMENTS[arrangement].arrange === distribute ? 3 : 2);

/** The axis along which the rectangles move, and how far each of them does. */
export function getArrangementShifts(rects: Rect[], arrangement: Arrangement) {
  const { axis, arrange } = ARRANGEMENTS[arrangement];
  const spans = rects.map((rect) => ({ start: rect[axis], size: axis === 'x' ? rect.width : rect.height }));
  return { axis, shifts: arrange(spans).map((start, index) => start - spans[index].start) };
}
