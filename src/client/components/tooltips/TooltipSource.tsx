/*
 * Wraps its children in an element that asks the store to show or hide a tooltip for them. The
 * handlers for pointer, focus, click and drag end in `show` or `hide`. The store holds one active
 * tooltip id, and a source compares it with its own before hiding, so it leaves another source's
 * tooltip alone.
 */
import { type FocusEvent, type PointerEvent, type ReactNode, useCallback, useEffect, useState } from 'react';
import { randomString } from '#common/uid/randomString.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { hideTooltip, showTooltip, type TooltipContent } from './tooltipActions.ts';
import { RESTING_ATTRIBUTE } from './tooltipConstants.ts';
import { getActiveTooltipId, getTooltipActiveTimestamp } from './tooltipSelector.ts';

type TooltipSourceProps = Omit<TooltipContent, 'selector' | 'text' | 'targetRect'> & {
  enabled?: boolean;
  tooltipText?: ReactNode;
  /** Waits even when the pointer comes straight from another tooltip. */
  forceDelay?: boolean;
  getTargetRectFn?: () => TooltipContent['targetRect'];
  /** Shows the tooltip for the keyboard's focus too. */
  triggerOnMouseEnter?: boolean;
  keepOnMouseLeave?: boolean;
  triggerOnClick?: boolean;
  triggerOnDrag?: boolean;
  children?: ReactNode;
};

/**
 * An active id is not enough: during the delay the tooltip has an id, but its timestamp still lies
 * ahead.
 */
const isTooltipShowing = (state: RootState) =>
  !!getActiveTooltipId(state) && getCurrentTime() >= getTooltipActiveTimestamp(state);

// Moving from one source to the next hides the first tooltip a moment before the second is asked for.
const HANDOVER_TIME = 300;
/**
 * Shared by all sources. Starting at minus infinity keeps the first tooltip from counting as a
 * handover.
 */
let lastLeftTime = Number.NEGATIVE_INFINITY;

/** Reads the store only when something happens, so that a tooltip redraws none of the many sources. */
export function TooltipSource({
  enabled,
  tooltipText,
  delay,
  forceDelay,
  getTargetRectFn,
  triggerOnMouseEnter,
  keepOnMouseLeave,
  triggerOnClick,
  triggerOnDrag,
  className,
  children,
  ...content
}: TooltipSourceProps) {
  const store = useAppStore();
  const [id] = useState(() => `tip-${randomString(6)}`);

  // A stable function is needed here, or the effect below would hide the tooltip on each redraw.
  const hide = useCallback(() => {
    if (getActiveTooltipId(store.getState()) === id) store.dispatch(hideTooltip());
  }, [store, id]);

  // The cleanup hides an open tooltip when the source is disabled or unmounted.
  useEffect(() => (enabled ? hide : undefined), [enabled, hide]);

  function show() {
    if (!enabled) return;
    // After leaving a shown tooltip at 1000 ms, entering the next source at 1200 skips the delay;
    // at 1300 the full delay applies again.
    const followsAnother = isTooltipShowing(store.getState()) || performance.now() - lastLeftTime < HANDOVER_TIME;
    const tooltip = {
      ...content,
      selector: `#${id}`,
      text: tooltipText,
      className: classNames('Tooltip small', className),
      delay: forceDelay || !followsAnother ? delay : 0,
      targetRect: getTargetRectFn?.(),
    };
    store.dispatch(showTooltip({ id, tooltip }));
  }

  function leave() {
    if (keepOnMouseLeave) return;
    // This has to be read before `hide`, which clears the state it looks at. Leaving during the
    // delay does not count as a handover.
    if (isTooltipShowing(store.getState())) lastLeftTime = performance.now();
    hide();
  }

  function handlePointerEnter({ currentTarget }: PointerEvent) {
    if (!currentTarget.closest(`[${RESTING_ATTRIBUTE}]`)) show();
  }

  function handleFocus({ target }: FocusEvent) {
    // Focus that comes from a mouse press is usually not `:focus-visible`, so it shows nothing.
    if (target.matches(':focus-visible')) show();
  }

  // A press hides the tooltip first, so with `triggerOnClick` the click that follows shows it
  // afresh.
  const handlers = {
    onClick: triggerOnClick ? show : hide,
    onPointerDown: hide,
    onDragStart: triggerOnDrag ? show : hide,
    onScroll: hide,
    ...(triggerOnMouseEnter && {
      onPointerEnter: handlePointerEnter,
      onPointerLeave: leave,
      onFocus: handleFocus,
      onBlur: leave,
    }),
  };

  return (
    <div id={id} className={classNames('TooltipSource', className)} draggable={triggerOnDrag} {...handlers}>
      {children}
    </div>
  );
}
