import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContent, getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { isTransientBoardFetchError } from '../board/boardErrorUtils.ts';
import { areBoardContentsHeld, getBoardResource } from '../board/boardSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { getRenderedAliasElement } from './renderedAlias.ts';

type AliasProps = { element: ImQVElement };

const linkedElementSelector = (state: RootState, { element }: AliasProps) =>
  getElementByIdSelector(state, { elementId: getLinkTo(element) });

export const makeRenderedAliasElementSelector = () =>
  createShallowSelector(
    (_state: RootState, { element }: AliasProps) => element,
    linkedElementSelector,
    getRenderedAliasElement,
  );

/** Whether it is too early to tell what the alias's board looks like. */
export function showLoadingState(state: RootState, props: AliasProps) {
  const boardId = getLinkTo(props.element) ?? '';
  const error = getBoardResource(state, boardId)?.error;
  if (error) return isTransientBoardFetchError(error);

  const board = linkedElementSelector(state, props);
  // A board that was there and has left the store is deleted or closed, and no error will come to say so.
  if (!board) return !areBoardContentsHeld(state, boardId);
  return !isSkeleton(board) && !getContent(board);
}
