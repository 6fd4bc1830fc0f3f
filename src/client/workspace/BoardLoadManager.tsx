import { useAppSelector } from '../store/storeHooks.ts';
import { breadcrumbSelector } from './breadcrumbs/breadcrumbSelector.ts';
import { useMissingAncestorsFetch } from './breadcrumbs/useMissingAncestorsFetch.ts';
import { useCurrentBoardFetch } from './decorators/useCurrentBoardFetch.ts';
import { useDefaultBoard } from './decorators/useDefaultBoard.ts';

/** Does not wait for the user's record: the stored token is enough to ask for the board. */
export function BoardLoadManager() {
  useDefaultBoard();
  useCurrentBoardFetch();
  useMissingAncestorsFetch(useAppSelector(breadcrumbSelector));
  return null;
}
