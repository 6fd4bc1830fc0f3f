/*
 * Shows a box beside a target, with an optional arrow. `usePanelPhase` decides whether anything is
 * mounted; while it is, `PlacedPanel` is drawn through `FloatingLayer`, and `useFollowTarget` is
 * given `place` to position it. `place` measures the target, the panel and the window, lets the
 * placement functions choose a spot, and applies the result to the DOM nodes through refs.
 */
import { type ComponentProps, type CSSProperties, useRef } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { toCssPx } from '../../utils/cssUtil.ts';
import { GRID } from '../../utils/grid/gridConstants.ts';
import { getVirtualKeyboardHeight } from '../../utils/keyboard/virtualKeyboardHeight.ts';
import { FloatingLayer } from './FloatingLayer.tsx';
import { FloatingPanelArrow } from './FloatingPanelArrow.tsx';
import { FloatingPanelErrorBoundary } from './FloatingPanelErrorBoundary.tsx';
import { getLayoutSize, measureTarget, moveToWindowPosition } from './floatingPanelUtils.ts';
import {
  type Box,
  getPanelArrowPlacement,
  getPanelPlacement,
  type PlacementOptions,
  stepBeside,
} from './panelPlacement.ts';
import { HIDDEN_POSITION } from './tooltipConstants.ts';
import { useFollowTarget } from './useFollowTarget.ts';
import { type PanelTiming, usePanelPhase } from './usePanelPhase.ts';
import './FloatingPanel.scss';

type ArrowOptions = {
  showArrow?: boolean;
  /** Moves the arrow away from the target's middle; in pixels of the large grid. */
  arrowOffset?: number;
  arrowWidth?: number;
  arrowHeight?: number;
  arrowColor?: string;
  arrowStrokeColor?: string;
  arrowStrokeWidth?: number;
  arrowStyle?: CSSProperties;
  gridSize?: number;
};

export type FloatingPanelProps = PlacementOptions &
  PanelTiming &
  ArrowOptions &
  Pick<ComponentProps<'div'>, 'className' | 'style' | 'role' | 'onClick' | 'onMouseDown' | 'children'> & {
    selector?: string;
    /** Stands in for measuring the target. A function is asked again whenever something scrolls. */
    targetRect?: Box | (() => Box);
    /** Set for a target that moves without a scroll or a resize. */
    pollPosition?: boolean;
    mountPointSelector?: string;
    /** While this is in the window, the panel stays on its left. */
    leftOfSelector?: string;
    /** What a panel on the right of its target is not to cover. */
    besideSelector?: string;
  };

function PlacedPanel(props: FloatingPanelProps) {
  const { selector, targetRect, className, style, role, onClick, onMouseDown, distance = 10, children } = props;
  const { showArrow = true, arrowWidth = 13, arrowHeight = 8, arrowOffset = 0, gridSize = GRID.LARGE.size } = props;
  const panelRef = useRef<HTMLDivElement>(null);
  const arrowRef = useRef<HTMLDivElement>(null);

  // The order matters: the arrow is placed last, because its position depends on the panel's size
  // and on where the panel finally went.
  function place() {
    const panel = panelRef.current;
    if (!panel) return;
    const givenRect = typeof targetRect === 'function' ? targetRect() : targetRect;
    // A given rectangle wins over the selector, which is then not looked up.
    const target = givenRect ?? measureTarget(selector ? document.querySelector(selector) : null);
    // The panel stays mounted while its target is missing, so a later call can show it again.
    if (!target) return moveToWindowPosition(panel, HIDDEN_POSITION);

    const size = getLayoutSize(panel);
    // The virtual keyboard's height is taken off, so that the space behind it does not count as
    // room for the panel.
    const viewport = { width: window.innerWidth, height: window.innerHeight - getVirtualKeyboardHeight() };
    const neighbour = props.leftOfSelector && document.querySelector(props.leftOfSelector)?.getBoundingClientRect();
    // With a neighbour starting at 900 in a window 1200 wide, the panel is placed as if the window
    // were 900 wide.
    if (neighbour) viewport.width = neighbour.left;
    // The default distance exists only in the local variable, so it has to be added after the
    // spread.
    const options = { ...props, distance };
    const wanted = getPanelPlacement(target, size, viewport, options);
    const box = props.besideSelector && measureTarget(document.querySelector(props.besideSelector));
    const placement = box ? stepBeside(wanted, size, box, viewport, options) : wanted;
    moveToWindowPosition(panel, placement);
    // Records the side of the final placement, after any step aside for `besideSelector`.
    panel.dataset.side = placement.side;

    // The ref is empty when the arrow is switched off or has no width.
    if (!arrowRef.current) return;
    const arrowSize = { width: arrowWidth, height: arrowHeight };
    // The offset is scaled to the grid in use: at half the large grid's size, an offset of 20
    // becomes 10.
    const shift = (arrowOffset * gridSize) / GRID.LARGE.size;
    const { left, top, rotation } = getPanelArrowPlacement(target, { ...size, ...placement }, arrowSize, shift);
    Object.assign(arrowRef.current.style, { left: toCssPx(left), top: toCssPx(top), rotate: `${rotation}deg` });
  }
  useFollowTarget(panelRef, place, props.pollPosition);

  return (
    <div ref={panelRef} className={classNames('FloatingPanel', className)} {...{ style, role, onClick, onMouseDown }}>
      <FloatingPanelErrorBoundary className={className}>{children}</FloatingPanelErrorBoundary>
      {showArrow && arrowWidth > 0 && (
        <FloatingPanelArrow
          ref={arrowRef}
          width={arrowWidth}
          height={arrowHeight}
          color={props.arrowColor}
          strokeColor={props.arrowStrokeColor}
          strokeWidth={props.arrowStrokeWidth}
          style={props.arrowStyle}
        />
      )}
    </div>
  );
}

/** A box beside a target, above everything else: dark, or with the class "light" light. "small" is for tooltips. */
export function FloatingPanel(props: FloatingPanelProps) {
  const phase = usePanelPhase(props);
  // The children are not mounted while the panel waits or is hidden. A leaving panel stays mounted
  // and gets the class `leaving`.
  if (phase === 'waiting' || phase === 'hidden') return null;

  return (
    <FloatingLayer mountPointSelector={props.mountPointSelector}>
      <PlacedPanel {...props} className={classNames(props.className, { leaving: phase === 'leaving' })} />
    </FloatingLayer>
  );
}
