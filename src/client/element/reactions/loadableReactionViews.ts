import { List } from 'immutable';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { lazyView } from '../../routing/lazyView.tsx';

/** The stored list, unless it is empty. */
export function getShownReactions(element: MaybeElement) {
  const reactions = propIn(['content', 'reactions'], element);
  return List.isList(reactions) && reactions.size > 0 ? reactions : undefined;
}

export const LoadableElementReactions = lazyView(() => import('./ElementReactions.tsx'), 'ElementReactions');
