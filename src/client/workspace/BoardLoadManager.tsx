import { useAppSelector } from '../store/storeHooks.ts';
import { breadcrumbSelector } from './breadcrumbs/breadcrumbSelector.ts';
import { useMissingAncestorsFetch } from './breadcrumbs/useMissingAncestorsFetch.ts';
import { useCurrentBoardFetch } from './decorators/useCurrentBoardFetch.ts';
import { useDefaultBoard } from './decorators/useDefaultBoard.ts';
import { useShownBoardsFetch } from './decorators/useShownBoardsFetch.ts';

/** Does not wait for the user's record: the stored token is enough to ask for the board. */
export function BoardLoadManager() {
  useDefaultBoard();
  useCurrentBoardFetch();
  useShownBoardsFetch();
  useMissingAncestorsFetch(useAppSelector(breadcrumbSelector));
  return null;
}
