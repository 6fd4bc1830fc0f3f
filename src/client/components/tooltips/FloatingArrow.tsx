/*
 * Places an arrow icon beside the element that a selector finds. `PlacedArrow` gives
 * `useFollowTarget` a callback that measures target and arrow through the DOM and moves the arrow
 * there, without going through React state.
 */
import { useRef } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { delayRenderDecorator } from '../../utils/react/decorators.tsx';
import { Icon } from '../icons/Icon.tsx';
import { FloatingLayer } from './FloatingLayer.tsx';
import { getLayoutSize, measureTarget, moveToWindowPosition } from './floatingPanelUtils.ts';
import { getArrowPosition } from './panelPlacement.ts';
import { HIDDEN_POSITION, type TooltipPosition } from './tooltipConstants.ts';
import { useFollowTarget } from './useFollowTarget.ts';
import './FloatingArrow.scss';

type FloatingArrowProps = {
  selector: string;
  fallbackSelector?: string;
  position?: TooltipPosition;
  distance?: number;
  animate?: boolean;
};

function PlacedArrow({ selector, fallbackSelector, position, distance, animate }: FloatingArrowProps) {
  const ref = useRef<HTMLDivElement>(null);

  useFollowTarget(ref, () => {
    const arrow = ref.current;
    if (!arrow) return;
    // The fallback is looked up only when the first selector finds nothing. Without a fallback the
    // same selector is tried again, which gives null once more.
    const target = measureTarget(
      document.querySelector(selector) ?? document.querySelector(fallbackSelector ?? selector),
    );
    // An arrow without a target is moved to the hidden position and stays mounted, so a later call
    // can bring it back.
    moveToWindowPosition(
      arrow,
      target ? getArrowPosition(target, getLayoutSize(arrow), { position, distance }) : HIDDEN_POSITION,
    );
  });

  return (
    <div ref={ref} className={classNames('FloatingArrow', position, { animate })}>
      <Icon name="icon-arrow" />
    </div>
  );
}

/** An arrow without a panel, pointing at a target. */
export const FloatingArrow = delayRenderDecorator((props: FloatingArrowProps) => (
  <FloatingLayer>
    <PlacedArrow {...props} />
  </FloatingLayer>
));
