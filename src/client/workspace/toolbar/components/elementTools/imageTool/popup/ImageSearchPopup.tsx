import { uniqBy } from 'es-toolkit';
import { type KeyboardEvent, useEffect } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { PopupModeMenu } from '#client/components/popupPanel/types/PopupModeMenu.tsx';
import { PopupModeContent } from '#client/components/popupPanel/types/popupLayouts.tsx';
import { SearchResultsListEmpty } from '#client/components/search/results/SearchResultsListEmpty.tsx';
import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { createElementInView } from '#client/element/dnd/creationDragActions.ts';
import { DraggableElementCreationTool } from '#client/element/dnd/DraggableElementCreationTool.tsx';
import { DragHint } from '#client/element/dnd/DragHint.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import { DEFAULT_IMAGE_SEARCH_QUERY, type ImageSearchResult } from '#common/api/imageSearchApi.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { UploadFormPlace } from '../../uploadTools/UploadForm.tsx';
import { ImagePopupUploadForm } from '../../uploadTools/uploadPopupContents.tsx';
import { imageSearchPopupSetMode, imageSearchPopupSubmit } from './imageSearchPopupActions.ts';
import { IMAGE_SEARCH_MODE_UPLOAD } from './imageSearchPopupReducer.ts';
import './ImageSearchPopup.scss';

const getImageSearchState = (state: RootState) => state.get('app').get('popup').get('imageSearch');

const uniqByPexelsId = (results: ImageSearchResult[]) => uniqBy(results, ({ pexelsId }) => pexelsId);

/** Is dragged onto the board, as the tools are. A key puts it into the middle of the view. */
function FoundImage({ result, currentBoardId }: { result: ImageSearchResult; currentBoardId: string }) {
  const { image, description } = result;
  const dispatch = useAppDispatch();
  const creation = {
    elementType: ElementType.IMAGE_TYPE,
    currentBoardId,
    creationSource: ElementCreationSource.IMAGE_SEARCH,
    getDefaultContent: () => ({ image }),
  };

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    event.stopPropagation();
    if (!event.repeat) unlessRefused(() => dispatch(createElementInView(creation)));
  }

  return (
    <DraggableElementCreationTool {...creation}>
      <DragHint position="top">
        {/* biome-ignore lint/a11y/useSemanticElements: some browsers start no drag from a button */}
        <div role="button" tabIndex={0} aria-label={description || 'Image'} onKeyDown={handleKeyDown}>
          <img src={image.regular} alt="" />
        </div>
      </DragHint>
    </DraggableElementCreationTool>
  );
}

function ImageSearchResultList({ query, currentBoardId }: { query: string; currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const search = useAppSelector((state) => getImageSearchState(state).searches.get(query));
  const { results = [], total = 0, loading = !search, error } = search ?? {};
  const hasMoreResults = results.length < total;

  const fetchMore = () => dispatch(imageSearchPopupSubmit(query, results.length));
  useRetryOnceConnected(!!error, fetchMore);

  useEffect(() => {
    if (!search) void dispatch(imageSearchPopupSubmit(query));
  }, [dispatch, query, search]);

  return (
    <ul className="ImageSearchResultList">
      {uniqByPexelsId(results).map((result) => (
        <li key={result.pexelsId} style={{ background: result.color }}>
          <FoundImage result={result} currentBoardId={currentBoardId} />
        </li>
      ))}
      <li className="status">
        {loading ? <Spinner /> : error}
        {!loading && !error && total === 0 && <SearchResultsListEmpty query={query} />}
        {!loading && (error || hasMoreResults) && (
          <StyledButton
            className={classNames('secondary', error ? 'try-again' : 'ImageSearchLoadMoreButton')}
            onClickFn={fetchMore}
          >
            {error ? 'Try again' : 'Load more'}
          </StyledButton>
        )}
      </li>
    </ul>
  );
}

export function ImageSearchPopup(props: UploadFormPlace) {
  const dispatch = useAppDispatch();
  const { mode, recentSearchList } = useAppSelector(getImageSearchState);
  const setMode = (choice: { mode: string }) => dispatch(imageSearchPopupSetMode(choice.mode));
  const modeList = [
    { slug: DEFAULT_IMAGE_SEARCH_QUERY, title: 'Recommended' },
    ...recentSearchList.map((query) => ({ slug: query, title: query })),
    { slug: IMAGE_SEARCH_MODE_UPLOAD, title: 'Upload' },
  ];

  return (
    <div className="ImageSearchPopup">
      <PopupModeMenu
        {...{ modeList, setMode }}
        popupMode={mode}
        searchPlaceholder="Search images..."
        submitSearch={(text) => setMode({ mode: text.trim().toLowerCase() || DEFAULT_IMAGE_SEARCH_QUERY })}
        showSearch
      />
      <PopupModeContent scrollable>
        {mode === IMAGE_SEARCH_MODE_UPLOAD ? (
          <ImagePopupUploadForm {...props} />
        ) : (
          <ImageSearchResultList query={mode} currentBoardId={props.currentBoardId} />
        )}
      </PopupModeContent>
    </div>
  );
}
