import { debounce } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getArePointsClose } from '#common/maths/geometry/point.ts';

/** In milliseconds. Longer than the moment in which a hand comes to a stop before it lets go. */
export const HOVER_DELAY_DEFAULT = 700;

/** In pixels. No hand holds perfectly still. */
const TREMOR = 3;

/** Calls `onRest` once the pointer has stayed in one place. Reports of that same place do not put it off. */
export function createRestTimer(onRest: () => void) {
  const wait = debounce(onRest, HOVER_DELAY_DEFAULT);
  let place: Point | undefined;

  return {
    start: () => wait(),
    report(pointer: Point) {
      if (place && getArePointsClose(place, pointer, TREMOR)) return;
      place = pointer;
      wait();
    },
    cancel() {
      place = undefined;
      wait.cancel();
    },
  };
}
