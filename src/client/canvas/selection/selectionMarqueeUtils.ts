import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { SelectionMode } from '../../element/selection/selectionUtils.ts';
import type { AppStore } from '../../store/createAppStore.ts';

export type MarqueeRect = Pick<Rect, 'left' | 'top' | 'width' | 'height'>;

export type MarqueeStart = {
  press: MouseEvent;
  store: AppStore;
  setActive: (isActive: boolean) => void;
  /** Draws in pixels of the surface, where the zoom does not thin the border. */
  draw: (rect: MarqueeRect) => void;
};

function getSpan(from: number, to: number, bound: number) {
  if (to >= from) return { start: from, length: Math.min(to, bound) - from };
  const start = Math.max(to, 0);
  return { start, length: from - start };
}

/** The marquee stays inside its section: never left of or above 0, nor right of `rightBound`. */
export function getSelectionMarqueeDimensions(press: Point, current: Point, rightBound = Infinity): MarqueeRect {
  const across = getSpan(press.x, current.x, rightBound);
  const down = getSpan(press.y, current.y, Infinity);
  return { left: across.start, top: down.start, width: across.length, height: down.length };
}

/** With Shift the marquee adds to what was selected before it, and with the command key it turns that over. */
export function getMarqueeSelection(mode: SelectionMode, before: ReadonlySet<string>, hitIds: readonly string[]) {
  const selection = new Set(mode === SelectionMode.SINGLE ? [] : before);
  for (const id of hitIds) {
    if (mode === SelectionMode.MULTIPLE && before.has(id)) selection.delete(id);
    else selection.add(id);
  }
  return selection;
}
