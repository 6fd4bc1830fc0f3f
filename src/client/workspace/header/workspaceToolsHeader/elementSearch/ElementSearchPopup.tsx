import { useRef, useState } from 'react';
import { useListKeyboardManager } from '#client/components/lists/useListKeyboardMananger.ts';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { SearchFormInput } from '#client/components/search/form/SearchFormInput.tsx';
import { SearchResultsListEmpty } from '#client/components/search/results/SearchResultsListEmpty.tsx';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppStore } from '#client/store/storeHooks.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { openFoundQuickNotes } from '../boardSearch/boardSearchActions.ts';
import { SEARCH_FIELD_ID } from '../boardSearch/searchPopupActions.ts';
import { SearchResult } from './ElementSearchResult.tsx';
import { getElementResultLink } from './elementResultLink.ts';
import { INPUT_FOCUS_INDEX, SEARCH_RESULT_TYPE } from './elementSearchConstants.ts';
import { useElementSearch } from './useElementSearch.ts';
import './ElementSearchPopup.scss';

function getInfoText(query: string, isLoading: boolean, count: number) {
  if (!query) return 'Recently viewed';
  return isLoading ? 'Searching...' : `${count} ${pluralise('result', count)}`;
}

export function ElementSearchPopup({ text, onTextChange }: { text: string; onTextChange: (text: string) => void }) {
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const fieldRef = useRef<HTMLInputElement>(null);
  const [focusIndex, setFocusIndex] = useState(INPUT_FOCUS_INDEX);
  const query = text.trim();
  const { phrase } = parseElementQuery(query);
  const { results, isLoading, error, retry } = useElementSearch(query);

  function handleOpen(index: number) {
    setFocusIndex(index);
    if (results[index]?.resultType === SEARCH_RESULT_TYPE.QUICK_NOTES) dispatch(openFoundQuickNotes());
  }

  function activate() {
    if (error && focusIndex === INPUT_FOCUS_INDEX) return retry();
    const index = Math.max(focusIndex, 0);
    const result = results[index];
    if (!result) return;
    const { to, replaceUrl } = getElementResultLink(store.getState(), result, phrase);
    handleOpen(index);
    dispatch(navigateToUrl(to, { replaceUrl }));
  }

  function changeText(newText: string) {
    setFocusIndex(INPUT_FOCUS_INDEX);
    onTextChange(newText);
  }

  useListKeyboardManager(
    () => setFocusIndex(Math.max(focusIndex - 1, INPUT_FOCUS_INDEX)),
    () => setFocusIndex(Math.min(focusIndex + 1, results.length - 1)),
    activate,
    fieldRef,
  );

  return (
    <search className="ElementSearchPopup">
      <SearchFormInput fieldRef={fieldRef} id={SEARCH_FIELD_ID} text={text} onChange={changeText} />
      <div className="search-info" role="status">
        {getInfoText(query, isLoading, results.length)}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the keyboard in the field */}
      <div key={query} className="SearchResultsList" onMouseDown={preventDefault}>
        {error && (
          <p className="search-notice" role="alert">
            {error}
          </p>
        )}
        {results.map((result, index) => (
          <SearchResult
            key={result.id}
            result={result}
            phrase={phrase}
            index={index}
            focusedIndex={focusIndex}
            onOpen={() => handleOpen(index)}
          />
        ))}
        {query && isLoading && (
          <div className="SearchResultsLoading">
            <Spinner />
          </div>
        )}
        {query && !isLoading && !error && results.length === 0 && <SearchResultsListEmpty query={query} />}
      </div>
    </search>
  );
}
