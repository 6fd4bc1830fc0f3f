/*
 * Draws an alias as the board it links to. `useRenderedAlias` yields the merged element, or
 * nothing while loading, and then `AliasLoading` takes the place of the board.
 */
import { useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { Board } from '../board/Board.tsx';
import { BoardContainer } from '../board/BoardContainer.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { AliasLoading } from './AliasLoading.tsx';
import { makeRenderedAliasElementSelector, showLoadingState } from './aliasSelector.ts';

/** The alias with the look of its board; nothing while the board is on its way. */
function useRenderedAlias(props: ElementViewProps) {
  const [getRenderedAlias] = useState(makeRenderedAliasElementSelector);
  // The loading check comes first, so the merged element is not asked for until the wait is over.
  return useAppSelector((state) => (showLoadingState(state, props) ? undefined : getRenderedAlias(state, props)));
}

export function Alias(props: ElementContainerProps) {
  const element = useRenderedAlias(props);
  // `element` follows the spread so that the merged one replaces the alias itself.
  return element ? <BoardContainer {...props} element={element} /> : <AliasLoading {...props} />;
}

export function AliasPresentational(props: ElementViewProps) {
  const element = useRenderedAlias(props);
  return element ? <Board {...props} element={element} /> : <AliasLoading {...props} />;
}
