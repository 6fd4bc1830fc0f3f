import type { ComponentProps } from 'react';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { SECOND } from '#common/utils/timeUtil.ts';

/** Answers a click on something that is there to be dragged onto the board. */
export const DragHint = (props: ComponentProps<typeof TooltipSource>) => (
  <TooltipSource
    tooltipText="Drag me"
    distance={12}
    duration={5 * SECOND}
    hideOnEvent="pointerdown"
    enabled
    fade
    forceDelay
    pollPosition
    triggerOnClick
    {...props}
  />
);
