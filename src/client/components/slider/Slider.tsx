/*
 * Keeps a slider's value in local state and draws it as a handle on a rail between two step
 * buttons. Clicks, keys and drags all end in `setCurrentValue`; an effect then reports the new
 * value through `onChange`, and a changed `value` prop overwrites the local one. Values are turned
 * into rail positions from 0 to 1 and back by the slider utilities, while dragging is left to
 * `useSliderHandleEventHandlers`.
 */
import { clamp } from 'es-toolkit';
import {
  type CSSProperties,
  type KeyboardEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
  type WheelEventHandler,
} from 'react';
import { classNames } from '../../utils/classNames.ts';
import { Button } from '../buttons/Button.tsx';
import { Icon } from '../icons/Icon.tsx';
import {
  getRailPositionFromXPos,
  getSliderRailPositionFromValue,
  getValueAfterRailClick,
  type SliderRange,
} from './sliderUtils.ts';
import { useSliderHandleEventHandlers } from './useSliderHandleEventHandlers.ts';
import './Slider.scss';

type SliderProps = SliderRange & {
  value: number;
  /** Gets the first value and every change, unrounded. */
  onChange: (value: number) => void;
  /** Names the handle for screen readers. */
  label?: string;
  unit?: string;
  className?: string;
  /** The handle follows `value` alone. */
  manual?: boolean;
  handleRef?: Ref<HTMLButtonElement>;
  onWheel?: WheelEventHandler;
  incrementValue?: (value: number) => number;
  decrementValue?: (value: number) => number;
};

function useCurrentValue({ value, onChange }: SliderProps) {
  const [currentValue, setCurrentValue] = useState(value);
  const [knownValue, setKnownValue] = useState(value);
  // The prop is compared with the last prop seen, not with the local value, so a redraw with the
  // same prop does not undo a drag. `Object.is` counts NaN as equal to itself; with `!==`, NaN
  // would set state on every render without end.
  if (!Object.is(value, knownValue)) {
    setKnownValue(value);
    setCurrentValue(value);
  }
  // The effect event calls the latest `onChange` without being a dependency, so a parent that
  // passes a new function on each render causes no extra report.
  const report = useEffectEvent(onChange);
  useEffect(() => void report(currentValue), [currentValue]);
  return [currentValue, setCurrentValue] as const;
}

export function Slider(props: SliderProps) {
  const {
    min,
    max,
    checkpoint,
    label,
    unit = '',
    incrementValue = (value) => value + 1,
    decrementValue = (value) => value - 1,
  } = props;
  const [currentValue, setCurrentValue] = useCurrentValue(props);
  // In manual mode the local value still changes and is reported, but the handle waits for the
  // parent to pass it back.
  const shownValue = props.manual ? props.value : currentValue;
  const shownText = `${Math.round(shownValue)}${unit}`;
  const handlePosition = getSliderRailPositionFromValue(shownValue, props);

  // The rail is measured when used: a slider in a popup moves after it has mounted.
  const trackRef = useRef<HTMLDivElement>(null);
  // Rail clicks and drags both measure the handle's container, against which the handle's `left`
  // percentage is set, so pointer and handle share one scale.
  const getRailPosition = (clientX: number) =>
    trackRef.current ? getRailPositionFromXPos(clientX, trackRef.current.getBoundingClientRect()) : handlePosition;
  const handleHandlers = useSliderHandleEventHandlers({
    range: props,
    handlePosition,
    getRailPosition,
    setCurrentValue,
  });

  // With a `max` of 400, a step up from 400 is clamped to 400 again; the state does not change, so
  // nothing is reported.
  const step = (getNext: (value: number) => number) => setCurrentValue(clamp(getNext(currentValue), min, max));

  function handleKeyDown(event: KeyboardEvent) {
    const getNext = {
      ArrowLeft: decrementValue,
      ArrowDown: decrementValue,
      ArrowRight: incrementValue,
      ArrowUp: incrementValue,
      Home: () => min,
      End: () => max,
    }[event.key];
    // Other keys, such as Tab, keep their normal effect and still reach outer handlers.
    if (!getNext) return;
    event.preventDefault();
    event.stopPropagation();
    step(getNext);
  }

  return (
    <div className={classNames('Slider', props.className)} onWheel={props.onWheel}>
      <Button aria-label="Decrease" onClick={() => step(decrementValue)}>
        <Icon name="minus" />
      </Button>
      <div className="slider-container" style={{ '--slider-position': handlePosition } as CSSProperties}>
        <div
          className="slider-rail-container"
          aria-hidden
          onClick={({ clientX }) =>
            setCurrentValue(getValueAfterRailClick(getRailPosition(clientX), currentValue, props))
          }
        >
          <div className="slider-rail" />
          {!!checkpoint && <div className="slider-rail-checkpoint" />}
        </div>
        <div ref={trackRef} className="slider-handle-container">
          <Button
            {...handleHandlers}
            ref={props.handleRef}
            className="slider-handle"
            style={{ left: `${handlePosition * 100}%` }}
            role="slider"
            aria-label={label}
            aria-valuemin={min}
            aria-valuemax={max}
            aria-valuenow={shownValue}
            aria-valuetext={shownText}
            onKeyDown={handleKeyDown}
          >
            {shownText}
          </Button>
        </div>
      </div>
      <Button aria-label="Increase" onClick={() => step(incrementValue)}>
        <Icon name="plus" />
      </Button>
    </div>
  );
}
