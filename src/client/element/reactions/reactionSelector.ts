import { isCommentId } from '#common/comments/commentModelUtil.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getComment } from '../comment/store/commentsSelector.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { readReactions } from './reactionUtil.ts';

/** The reactions to a comment, or to an element as it is shown: a clone has those of its original. */
export function getReactionsOf(state: RootState, id: string) {
  if (isCommentId(id)) return readReactions(getComment(state, { _id: id })?.content?.reactions);
  const [element] = getRenderedElements([id], getElements(state));
  return readReactions(getContentField(element, 'reactions'));
}
