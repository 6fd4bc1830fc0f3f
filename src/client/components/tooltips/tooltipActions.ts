import type { ReactNode } from 'react';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { Box } from './panelPlacement.ts';
import { TOOLTIP_HIDE, TOOLTIP_SHOW, type TooltipPosition } from './tooltipConstants.ts';

export type TooltipContent = {
  selector: string;
  /** A view element cannot be serialised, so tooltips stay in the window's store. */
  text: ReactNode;
  /** Keys, which become symbols. A text such as "Ctrl+Alt+N" or "⌃⌘N" is shown as it is written. */
  shortcut?: readonly string[] | string;
  position?: TooltipPosition;
  distance?: number;
  offset?: number;
  arrowOffset?: number;
  delay?: number;
  duration?: number;
  fade?: boolean;
  className?: string;
  targetRect?: Box;
  pollPosition?: boolean;
  hideOnEvent?: string;
};

export const showTooltip = ({ id, tooltip, fade = false }: { id?: string; tooltip: TooltipContent; fade?: boolean }) =>
  ({ type: TOOLTIP_SHOW, id, tooltip, fade, activeTimestamp: getCurrentTime() + (tooltip.delay ?? 0) }) as const;

export const hideTooltip = () => ({ type: TOOLTIP_HIDE }) as const;

export type TooltipAction = ReturnType<typeof showTooltip | typeof hideTooltip>;
