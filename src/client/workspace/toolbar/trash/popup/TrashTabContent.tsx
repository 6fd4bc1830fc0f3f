import { useEffect, useMemo, useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { PopupBoardSectionFocusManager } from '#client/element/selection/PopupBoardSectionFocusManager.tsx';
import { deselectAllElements } from '#client/element/selection/selectionActions.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { useDebounce } from '#client/utils/react/useDebounce.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { isAsyncEntityError } from '#client/utils/services/http/asyncResource/asyncResourceUtils.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import { canManageCurrentBoard } from '#client/workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { fetchNextPageOfTrash, fetchTrash } from '../store/trashActions.ts';
import {
  findTrashEntries,
  getIsClearingTrash,
  getSearchedTrashEntries,
  getTrashEntries,
  getTrashResource,
} from '../store/trashSelector.ts';
import { TRASH_TABS, type TrashTab } from '../trashConstants.ts';
import { TrashElementList } from './TrashElementList.tsx';

/** In ms. */
const TYPING_PAUSE = 300;

const EMPTY_TEXTS: Record<TrashTab, string> = {
  PERSONAL: 'Your trash is empty',
  OTHERS: 'Anything deleted by other users within your shared boards will be moved here',
};

const OTHERS_TEXT_ON_LINKED_BOARD =
  'Anything deleted by other users within boards to which you were added as an editor will be moved here';

const TrashPopupEmptyPlaceholder = ({ text }: { text: string }) => (
  <div className="TrashPopupEmptyPlaceholder">
    <Icon name="context-menu-trash" />
    <p>{text}</p>
  </div>
);

type LoadMoreProps = { tab: TrashTab; query: string; isEmpty: boolean; emptyText: string };

/** What stands below the list, or in its place. */
function TrashLoadMoreContent({ tab, query, isEmpty, emptyText }: LoadMoreProps) {
  const dispatch = useAppDispatch();
  const resource = useAppSelector((state) => getTrashResource(state, tab, query));
  const hasFailed = isAsyncEntityError(resource);
  const isClearing = useAppSelector(getIsClearingTrash) && tab === TRASH_TABS.PERSONAL;
  const isLoading = !resource || resource.fetching || isClearing;
  const hasMore = Boolean(resource?.meta?.hasMore);
  const needsNextPage = isEmpty && hasMore && !isLoading && !hasFailed;

  useEffect(() => {
    if (needsNextPage) dispatch(fetchNextPageOfTrash({ tab, query })).catch(ignoreFetchFailure);
  }, [dispatch, tab, query, needsNextPage]);

  const load = () =>
    dispatch(hasMore ? fetchNextPageOfTrash({ tab, query }) : fetchTrash({ tab, query })).catch(ignoreFetchFailure);
  useRetryOnceConnected(hasFailed, load);

  if (isLoading || needsNextPage) return <Spinner />;
  if (hasFailed) {
    return (
      <p role="alert">
        {describeFailure(resource?.error, 'The trash could not be loaded.')}{' '}
        <LinkButton onClick={load}>Try again</LinkButton>
      </p>
    );
  }
  if (hasMore) {
    return (
      <StyledButton className="load-more thin" onClick={load}>
        Load more...
      </StyledButton>
    );
  }
  if (isEmpty) return <TrashPopupEmptyPlaceholder text={emptyText} />;
  return <p className="trash-end-of-results">There is nothing older in the trash</p>;
}

export function TrashTabContent({ tab, currentBoardId }: { tab: TrashTab; currentBoardId: string }) {
  const { dispatch, getState } = useAppStore();
  const [query, setQuery] = useState('');
  const allEntries = useAppSelector((state) => getTrashEntries(state, tab));
  const sharesBoard = useAppSelector(canManageCurrentBoard);
  const emptyText = tab === TRASH_TABS.OTHERS && !sharesBoard ? OTHERS_TEXT_ON_LINKED_BOARD : EMPTY_TEXTS[tab];
  const wanted = query.trim();
  const searchedText = useDebounce(wanted, TYPING_PAUSE);
  const searchedEntries = useAppSelector((state) => (wanted ? getSearchedTrashEntries(state, tab) : allEntries));
  const entries = useMemo(
    () => (wanted ? findTrashEntries(getState(), searchedEntries, wanted) : allEntries),
    [allEntries, searchedEntries, wanted, getState],
  );
  const elementIds = useMemo(() => entries.map(({ elementId }) => elementId), [entries]);

  useEffect(() => {
    dispatch(fetchTrash({ tab })).catch(ignoreFetchFailure);
    dispatch(deselectAllElements());
  }, [dispatch, tab]);

  useEffect(() => {
    if (searchedText) dispatch(fetchTrash({ tab, query: searchedText })).catch(ignoreFetchFailure);
  }, [dispatch, tab, searchedText]);

  return (
    <>
      {allEntries.length > 0 && (
        <input
          className="trash-search"
          type="search"
          aria-label="Search the trash"
          placeholder="Search the trash"
          value={query}
          onChange={(event) => setQuery(event.target.value)}
        />
      )}
      <PopupBoardSectionFocusManager
        className="TrashTabContent"
        section="TRASH"
        childElementIds={elementIds}
        ignoredClicksSelector=".restore-button"
      >
        <TrashElementList entries={entries} elementIds={elementIds} currentBoardId={currentBoardId} />
        <div className="TrashLoadMoreButton">
          <TrashLoadMoreContent
            tab={tab}
            query={wanted}
            isEmpty={entries.length === 0}
            emptyText={allEntries.length > 0 ? `Nothing found for "${wanted}"` : emptyText}
          />
        </div>
      </PopupBoardSectionFocusManager>
    </>
  );
}
