export const TOOLTIP_SHOW = 'TOOLTIP_SHOW';
export const TOOLTIP_HIDE = 'TOOLTIP_HIDE';

/** The side of the target on which a panel stands. */
export const TooltipPosition = {
  TOP: 'top',
  BOTTOM: 'bottom',
  RIGHT: 'right',
  LEFT: 'left',
  CENTER: 'center',
} as const;
export type TooltipPosition = (typeof TooltipPosition)[keyof typeof TooltipPosition];

export const TooltipAlignment = { START: 'start', CENTER: 'center', END: 'end' } as const;
export type TooltipAlignment = (typeof TooltipAlignment)[keyof typeof TooltipAlignment];

export const HIDDEN_POSITION = { top: -99999, left: -99999 } as const;

/** Marks what the pointer only seems to be on. Nothing in there shows a tooltip or looks pointed at. */
export const RESTING_ATTRIBUTE = 'data-resting';
