import { sortBy } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { areasMeet, type ElementBox, type PlaneArea } from './elementBoxes.ts';

// Distances from the view in grid units. The gap between the two keeps a small scroll back and forth from remounting.
const MOUNT_MARGIN = 40;
const KEEP_MARGIN = 60;

/** This is more than a screen holds at full size. */
const IN_VIEW_BATCH_SIZE = 200;
const NEARBY_BATCH_SIZE = 8;

/** The batches are small on a zoomed-out board, where a sketch shows each note until its turn has come. */
export const SKETCHED_BATCH_SIZES = { atRest: 24, zooming: 2 };

// Below this scale nobody reads a note, and with more than so many in view their sketches are all that is drawn.
const READABLE_SCALE = 0.35;
const CROWD_SIZE = 200;

export const isCrowded = (boxes: readonly ElementBox[], view: PlaneArea, scale: number) =>
  scale < READABLE_SCALE && boxes.filter((box) => box.isNote && areasMeet(box, view)).length > CROWD_SIZE;

type Situation = {
  boxes: readonly ElementBox[];
  view: PlaneArea;
  mountedIds: { has: (id: string) => boolean };
  /** Mounted wherever they are. */
  requiredIds?: ReadonlySet<string>;
  /** Kept mounted wherever they are. */
  heldIds?: ReadonlySet<string>;
  /** Of the notes, only the required and the held ones are in the page. */
  withoutNotes?: boolean;
  /**
   * Whether a view may be unfinished, and nothing leaves the page: a long column that is half drawn measures too short
   * to reach the view, and once taken out it would never grow to its size.
   */
  isDrawing?: boolean;
  batchSize?: number;
  /** Where a line runs depends on what it joins, so its own box says nothing. */
  getLineArea?: (line: ImQVElement) => PlaneArea;
};

const grow = ({ left, top, right, bottom }: PlaneArea, margin: number): PlaneArea => ({
  left: left - margin,
  top: top - margin,
  right: right + margin,
  bottom: bottom + margin,
});

function takeNearest(boxes: ElementBox[], view: PlaneArea, count: number) {
  if (boxes.length <= count) return boxes;
  const x = (view.left + view.right) / 2;
  const y = (view.top + view.bottom) / 2;
  return sortBy(boxes, [(box) => (box.left - x) ** 2 + (box.top - y) ** 2]).slice(0, count);
}

/** The elements to have in the page after one more pass: those in view first, then a few of those nearby. */
export function chooseMountedElements(situation: Situation) {
  const { boxes, view, mountedIds, requiredIds, heldIds, withoutNotes, batchSize = IN_VIEW_BATCH_SIZE } = situation;
  const mountArea = grow(view, MOUNT_MARGIN);
  const keepArea = grow(view, KEEP_MARGIN);
  const kept: ElementBox[] = [];
  const inView: ElementBox[] = [];
  const nearby: ElementBox[] = [];

  for (const box of boxes) {
    const area = (box.isLine && situation.getLineArea?.(box.element)) || box;
    if (requiredIds?.has(box.id)) kept.push(box);
    else if (withoutNotes && box.isNote) {
      if (heldIds?.has(box.id) && mountedIds.has(box.id)) kept.push(box);
    } else if (mountedIds.has(box.id)) {
      if (situation.isDrawing || areasMeet(area, keepArea) || heldIds?.has(box.id)) kept.push(box);
    } else if (areasMeet(area, view)) inView.push(box);
    else if (areasMeet(area, mountArea)) nearby.push(box);
  }

  const added = [
    ...takeNearest(inView, view, batchSize),
    ...takeNearest(nearby, view, Math.min(batchSize, NEARBY_BATCH_SIZE)),
  ];
  return { chosen: [...kept, ...added], isComplete: added.length === inView.length + nearby.length };
}

/**
 * An element that was never drawn may be much taller than its estimate, and hang into the view from far above.
 * These are the next ones to draw once, to learn their size.
 */
export function chooseElementsToMeasure(boxes: readonly ElementBox[], view: PlaneArea, drawn: WeakSet<ImQVElement>) {
  const above = { ...view, top: -Infinity };
  const unknown = boxes.filter(
    (box) => !box.isMeasured && !box.isLine && areasMeet(box, above) && !drawn.has(box.element),
  );
  return takeNearest(unknown, view, NEARBY_BATCH_SIZE);
}
