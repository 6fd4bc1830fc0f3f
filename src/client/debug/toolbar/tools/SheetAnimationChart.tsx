/*
 * Charts how fast a sheet moves while its switch is on. A loop over animation frames measures the
 * sheet in the DOM and reports each movement, the samples are collected in state until a rest
 * starts a new chart, and the component scales them to the svg.
 */
import { useEffect, useState } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { DEBUG_TOOLS } from '../../debugConstants.ts';
import { debugToolProperty } from '../../debugStateSelector.ts';

/** The speed is in pixels per millisecond. */
type Sample = { time: number; speed: number; isDragging: boolean };

const CHART = { width: 300, height: 120 };
/** A sheet that has stood still for this long begins a new chart when it next moves. */
const REST_TIME = 1000;

/** Watches from outside, so that the sheets carry nothing for it. Answers the function that ends it. */
function sampleSheetSpeed(onSample: (sample: Sample) => void) {
  // Without a top to compare with, the first frame yields no sample. The same holds for the first
  // frame after a sheet appears.
  let last: { time: number; top?: number } = { time: 0 };

  let frame = requestAnimationFrame(function measure(time) {
    const sheet = document.querySelector('.Sheet');
    const top = sheet?.getBoundingClientRect().top;
    if (top !== undefined && last.top !== undefined && top !== last.top) {
      // A move from 400 to 368 pixels within 16 ms gives 2, and so does the way back.
      const speed = Math.abs(top - last.top) / (time - last.time);
      onSample({ time, speed, isDragging: !sheet?.classList.contains('sheet-transition') });
    }
    // Stored on still frames too, so that a pause does not count into the time of the next
    // movement.
    last = { time, top };
    // Each request has a new handle, and the function that ends the loop must cancel the latest.
    frame = requestAnimationFrame(measure);
  });
  return () => cancelAnimationFrame(frame);
}

/**
 * After a sample at 5000, one at 5900 is added, while one at 6100 starts afresh.
 */
const append = (samples: Sample[], next: Sample) =>
  next.time - (samples.at(-1)?.time ?? 0) > REST_TIME ? [next] : [...samples, next];

export function SheetAnimationChart() {
  const isOn = useAppSelector(debugToolProperty(DEBUG_TOOLS.MOBILE, 'debugSheetDragAnimation'));
  const [samples, setSamples] = useState<Sample[]>([]);
  useEffect(() => (isOn ? sampleSheetSpeed((next) => setSamples((all) => append(all, next))) : undefined), [isOn]);
  if (!isOn) return null;

  const start = samples[0]?.time ?? 0;
  // At least 1, because a single sample spans 0 and would cause a division by zero.
  const span = Math.max(1, (samples.at(-1)?.time ?? 0) - start);
  // The fastest sample sits at the top edge, and one of half its speed at 60 of the 120 units.
  const topSpeed = Math.max(0, ...samples.map(({ speed }) => speed));

  return (
    <figure className="SheetAnimationVelocityChart sheetAnimationDebugToolPopup">
      <svg viewBox={`0 0 ${CHART.width} ${CHART.height}`} aria-hidden>
        {samples.map(({ time, speed, isDragging }) => (
          <circle
            key={time}
            className={isDragging ? 'dragging' : 'animation'}
            cx={((time - start) / span) * CHART.width}
            cy={(1 - speed / topSpeed) * CHART.height}
            r={2.5}
          />
        ))}
      </svg>
      <figcaption>
        Sheet Velocity, up to {topSpeed.toFixed(1)} px/ms: <b className="dragging">Dragging</b>{' '}
        <b className="animation">Animation</b>
      </figcaption>
    </figure>
  );
}
