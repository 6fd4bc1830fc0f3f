import { useEffect, useEffectEvent } from 'react';
import { getDomElement } from '#client/element/dnd/elementDragUtils.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { attachModeHoveredElementIdSelector, attachModeHoveredStackSelector } from '../draggingSelector.ts';
import { endAttachMode, startAttachMode } from './attachModeActions.ts';
import { AttachModeType } from './attachModeConstants.ts';
import { createRestTimer } from './createRestTimer.ts';

type Hover = {
  elementId: string;
  /** A fitting drag is over the element or one of its nested targets. */
  isHovered: boolean;
  isHoveredShallow: boolean;
  immediatelyEnterAttachMode?: boolean;
  disableAttachMode?: boolean;
};

export function watchDragRest(onRest: () => void) {
  const timer = createRestTimer(onRest);
  const listening = new AbortController();
  const report = (place?: { pageX: number; pageY: number }) =>
    place && timer.report({ x: place.pageX, y: place.pageY });

  document.addEventListener('dragover', report, { signal: listening.signal });
  document.addEventListener('touchmove', ({ touches }) => report(touches[0]), { signal: listening.signal });
  timer.start();
  return () => {
    listening.abort();
    timer.cancel();
  };
}

function addDropPadding(elementId: string) {
  const padding = document.createElement('div');
  padding.className = 'attach-mode-drop-padding AttachedCommentsDropTarget hovered is-dragging';
  getDomElement(elementId)?.prepend(padding);
  return () => padding.remove();
}

/** Puts the element into attach mode while a drag rests on it. Answers whether it is the target. */
export function useAttachModeHoverWatcher(hover: Hover) {
  const { elementId, isHovered, isHoveredShallow, disableAttachMode } = hover;
  const { dispatch, getState } = useAppStore();
  const isTarget = useAppSelector((state) => attachModeHoveredElementIdSelector(state) === elementId);
  const isOnStack = useAppSelector((state) => attachModeHoveredStackSelector(state).includes(elementId));
  const isStartImmediate = useEffectEvent(() => hover.immediatelyEnterAttachMode);

  useEffect(() => {
    if (!isHoveredShallow || disableAttachMode) return undefined;
    const start = () => {
      if (attachModeHoveredStackSelector(getState()).includes(elementId)) return;
      dispatch(startAttachMode(elementId, AttachModeType.HOT_SPOT));
    };
    return isStartImmediate() ? start() : watchDragRest(start);
  }, [isHoveredShallow, disableAttachMode, elementId, dispatch, getState]);

  useEffect(() => {
    if (!isHovered) return undefined;
    // The end comes two frames late, so that a drag that passes straight on to a neighbour never leaves attach mode.
    return () => {
      requestAnimationFrame(() => requestAnimationFrame(end));
    };
    function end() {
      if (attachModeHoveredStackSelector(getState()).includes(elementId)) dispatch(endAttachMode(elementId));
    }
  }, [isHovered, elementId, dispatch, getState]);

  useEffect(() => (isOnStack ? addDropPadding(elementId) : undefined), [isOnStack, elementId]);

  return isTarget;
}
