/*
 * Keeps at most one tooltip in the store. Showing replaces the whole record, so no field of an
 * earlier tooltip lingers, and hiding goes back to one shared empty record.
 */
import { Map, type MapOf } from 'immutable';
import type { TooltipAction, TooltipContent } from './tooltipActions.ts';
import { TOOLTIP_HIDE, TOOLTIP_SHOW } from './tooltipConstants.ts';

type TooltipFields = {
  id?: string;
  content?: TooltipContent;
  fade: boolean;
  /** When its delay is over. */
  activeTimestamp: number;
};
type TooltipState = MapOf<TooltipFields>;

const NO_TOOLTIP = Map<TooltipFields>({ fade: true, activeTimestamp: 0 });

export function tooltipReducer(state: TooltipState = NO_TOOLTIP, action: TooltipAction): TooltipState {
  switch (action.type) {
    case TOOLTIP_SHOW: {
      const { id, tooltip, fade, activeTimestamp } = action;
      return Map<TooltipFields>({ id, content: tooltip, fade, activeTimestamp });
    }
    case TOOLTIP_HIDE:
      // Hiding twice yields the same object, so the second time subscribers see no change.
      return NO_TOOLTIP;
    default:
      return state;
  }
}
