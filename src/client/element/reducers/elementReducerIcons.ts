import type { ImQVElement } from '#common/elements/elementModel.ts';
import { withContentChanges } from '#common/elements/elementRecord.ts';
import { getIcon } from '#common/elements/utils/elementPropertyUtils.ts';
import { ELEMENT_ICON_SEARCH_START } from '#common/icons/iconConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { withoutFetching } from '#common/icons/iconUtils.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import type { ElementIconSearchAction } from '../actions/elementIconActions.ts';

/** The mark stands beside the icon, so that a search without a result leaves the board as it was. */
export function elementReducerIcons(element: ImQVElement, action: ElementIconSearchAction): ImQVElement {
  const icon = asObject<BoardIcon>(getIcon(element)) ?? {};
  if (action.type === ELEMENT_ICON_SEARCH_START) {
    return withContentChanges(element, { icon: { ...icon, fetching: true } });
  }
  return icon.fetching ? withContentChanges(element, { icon: withoutFetching(icon) }) : element;
}
