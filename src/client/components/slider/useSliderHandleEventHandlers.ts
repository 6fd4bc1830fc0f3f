/*
 * Turns a drag of the slider's handle into values. A press stores the drag in a ref, moves read
 * and update it, and losing the pointer capture clears it, so moves without a press do nothing.
 */
import { type PointerEvent, useRef } from 'react';
import { preventFling } from '../../utils/dom/touchEventUtil.ts';
import { getSliderValueFromRailPosition, type SliderRange, shouldSnapToCheckpoint } from './sliderUtils.ts';

type HandleOptions = {
  range: SliderRange;
  handlePosition: number;
  getRailPosition: (clientX: number) => number;
  setCurrentValue: (value: number) => void;
};

export function useSliderHandleEventHandlers({
  range,
  handlePosition,
  getRailPosition,
  setCurrentValue,
}: HandleOptions) {
  // `grabOffset` keeps a handle that is held off its middle from jumping.
  const drag = useRef<{ start: number; previous: number; grabOffset: number }>(undefined);

  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0) return;
      const { x, width } = event.currentTarget.getBoundingClientRect();
      // Capture keeps the moves coming to the handle when the pointer leaves it, and its loss
      // marks the end of the drag.
      event.currentTarget.setPointerCapture(event.pointerId);
      preventFling(event);
      // A handle at x 100 and 20 wide, pressed at 115, gives an offset of 5, so its middle stays
      // at 110.
      drag.current = { start: handlePosition, previous: handlePosition, grabOffset: event.clientX - x - width / 2 };
    },
    onPointerMove(event: PointerEvent) {
      if (!drag.current) return;
      const { start, previous, grabOffset } = drag.current;
      const position = getRailPosition(event.clientX - grabOffset);
      // A purely vertical move, or one beyond the rail's end, reports nothing and leaves
      // `previous` alone.
      if (position === previous) return;
      drag.current.previous = position;
      const snappedValue = shouldSnapToCheckpoint(start, previous, position, range) ? range.checkpoint : undefined;
      setCurrentValue(snappedValue ?? getSliderValueFromRailPosition(position, range));
    },
    onLostPointerCapture() {
      drag.current = undefined;
    },
    onDoubleClick() {
      if (range.checkpoint) setCurrentValue(range.checkpoint);
    },
  };
}
