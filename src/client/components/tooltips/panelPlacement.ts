import type { Margins, Size } from '#common/maths/geometry/geometryTypes.ts';
import { HIDDEN_POSITION, TooltipAlignment, TooltipPosition } from './tooltipConstants.ts';

// Everything here is in pixels of the window.
type Corner = { top: number; left: number };
export type Box = Corner & Size;

export type PlacementOptions = {
  position?: TooltipPosition;
  alignment?: TooltipAlignment;
  /** Between target and panel. */
  distance?: number;
  /** Shifts the panel along the target's side. */
  offset?: number;
  /** Kept clear at the window's edges. */
  insets?: Margins;
};

type PanelPlacement = Corner & { side: TooltipPosition };

const DEFAULT_INSETS = { top: 8, right: 8, bottom: 8, left: 8 };
const ALIGNMENT_SHARES = { start: 0, center: 0.5, end: 1 };
const OPPOSITE_SIDES = { top: 'bottom', bottom: 'top', left: 'right', right: 'left', center: 'center' } as const;
const UPRIGHT = [TooltipPosition.BOTTOM, TooltipPosition.TOP];
const SIDEWAYS = [TooltipPosition.RIGHT, TooltipPosition.LEFT];
const CROSS_SIDES = { top: SIDEWAYS, bottom: SIDEWAYS, left: UPRIGHT, right: UPRIGHT, center: [] };
const ARROW_ROTATIONS = { bottom: 0, left: 90, top: 180, right: 270, center: 0 };

/** Keeps the arrow off the panel's round corners. */
const ARROW_CORNER_MARGIN = 6;
/** Leaves no seam between arrow and panel. */
const ARROW_OVERLAP = 1;

/** Where there is no room, the lower bound wins, so that a panel's beginning stays in view. */
const keepWithin = (value: number, lowest: number, highest: number) => Math.max(lowest, Math.min(value, highest));

function placeOnSide(target: Box, size: Size, side: TooltipPosition, options: PlacementOptions): Corner {
  const { alignment = TooltipAlignment.CENTER, distance = 0, offset = 0 } = options;
  const left = target.left + (target.width - size.width) * ALIGNMENT_SHARES[alignment];
  const top = target.top + (target.height - size.height) * ALIGNMENT_SHARES[alignment];

  switch (side) {
    case TooltipPosition.TOP:
      return { left: left + offset, top: target.top - size.height - distance };
    case TooltipPosition.BOTTOM:
      return { left: left + offset, top: target.top + target.height + distance };
    case TooltipPosition.LEFT:
      return { left: target.left - size.width - distance, top: top + offset };
    case TooltipPosition.RIGHT:
      return { left: target.left + target.width + distance, top: top + offset };
    case TooltipPosition.CENTER:
      return { left, top };
  }
}

/**
 * Places the panel on the side that was asked for, or on the opposite one when that has more of the missing room;
 * always in view. Where it would cover its target on either, it may stand on the other two.
 */
export function getPanelPlacement(
  target: Box,
  panel: Size,
  viewport: Size,
  options: PlacementOptions = {},
): PanelPlacement {
  const { position = TooltipPosition.BOTTOM, insets = DEFAULT_INSETS } = options;

  function tryOn(side: TooltipPosition) {
    const wanted = placeOnSide(target, panel, side, options);
    const left = keepWithin(wanted.left, insets.left, viewport.width - insets.right - panel.width);
    const top = keepWithin(wanted.top, insets.top, viewport.height - insets.bottom - panel.height);
    // How far the panel is pushed towards its target, to stay in view.
    const push = {
      top: top - wanted.top,
      bottom: wanted.top - top,
      left: left - wanted.left,
      right: wanted.left - left,
      center: 0,
    }[side];
    return { placement: { left, top, side }, push: Math.max(0, push) };
  }

  const asked = tryOn(position);
  const opposite = tryOn(OPPOSITE_SIDES[position]);
  const nearest = opposite.push < asked.push ? opposite : asked;
  if (nearest.push <= (options.distance ?? 0)) return nearest.placement;

  const across = CROSS_SIDES[position].map(tryOn).find(({ push }) => push === 0);
  return (across ?? nearest).placement;
}

/** A panel on the right of its target that covers `box` moves to the far side of it, if there is room. */
export function stepBeside(
  placement: PanelPlacement,
  panel: Size,
  box: Box,
  viewport: Size,
  { distance = 0, insets = DEFAULT_INSETS }: PlacementOptions = {},
): PanelPlacement {
  const left = box.left + box.width + distance;
  const isCovered =
    placement.left < box.left + box.width &&
    box.left < placement.left + panel.width &&
    placement.top < box.top + box.height &&
    box.top < placement.top + panel.height;
  const hasRoom = left + panel.width <= viewport.width - insets.right;
  return isCovered && hasRoom && placement.side === TooltipPosition.RIGHT ? { ...placement, left } : placement;
}

/** The arrow's place relative to the panel. It points up and is turned about its centre. */
export function getPanelArrowPlacement(target: Box, panel: Size & PanelPlacement, arrow: Size, offset = 0) {
  const margin = arrow.width / 2 + ARROW_CORNER_MARGIN;
  const along = (targetMiddle: number, length: number) =>
    length < 2 * margin ? length / 2 : keepWithin(targetMiddle + offset, margin, length - margin);
  const x = along(target.left + target.width / 2 - panel.left, panel.width);
  const y = along(target.top + target.height / 2 - panel.top, panel.height);
  const out = arrow.height / 2 - ARROW_OVERLAP;
  const centre = {
    bottom: { x, y: -out },
    top: { x, y: panel.height + out },
    right: { x: -out, y },
    left: { x: panel.width + out, y },
    center: { x: HIDDEN_POSITION.left, y: HIDDEN_POSITION.top },
  }[panel.side];

  return { left: centre.x - arrow.width / 2, top: centre.y - arrow.height / 2, rotation: ARROW_ROTATIONS[panel.side] };
}

/** The place of the free-standing arrow, which points from one of the four sides. */
export const getArrowPosition = (target: Box, arrow: Size, { position, distance }: PlacementOptions): Corner =>
  position && position !== TooltipPosition.CENTER
    ? placeOnSide(target, arrow, position, { distance })
    : HIDDEN_POSITION;
