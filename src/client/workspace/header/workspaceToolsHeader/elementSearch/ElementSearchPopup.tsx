import { useRef, useState } from 'react';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { useListKeyboardManager } from '../../../../components/lists/useListKeyboardMananger.ts';
import { SearchFormInput } from '../../../../components/search/form/SearchFormInput.tsx';
import { SearchResultsListEmpty } from '../../../../components/search/results/SearchResultsListEmpty.tsx';
import { useAppDispatch } from '../../../../store/storeHooks.ts';
import { preventDefault } from '../../../../utils/dom/domUtil.ts';
import { navigateToBoardResultUrl, noteResultLinks, showQuickNotesMatches } from '../boardSearch/boardSearchActions.ts';
import { SEARCH_FIELD_ID } from '../boardSearch/searchPopupActions.ts';
import { SearchResult } from './ElementSearchResult.tsx';
import { INPUT_FOCUS_INDEX, SEARCH_RESULT_TYPE } from './elementSearchConstants.ts';
import { useElementSearch } from './useElementSearch.ts';
import './ElementSearchPopup.scss';

function getInfoText(query: string, isLoading: boolean, count: number) {
  if (!query) return 'Recently viewed';
  return isLoading ? 'Searching...' : `${count} ${count === 1 ? 'result' : 'results'}`;
}

export function ElementSearchPopup({ text, onTextChange }: { text: string; onTextChange: (text: string) => void }) {
  const dispatch = useAppDispatch();
  const fieldRef = useRef<HTMLInputElement>(null);
  const [focusIndex, setFocusIndex] = useState(INPUT_FOCUS_INDEX);
  const query = text.trim();
  const { phrase } = parseElementQuery(query);
  const { results, isLoading, error, retry } = useElementSearch(query);

  function open(index: number) {
    const result = results[index];
    if (!result) return;
    if (result.resultType === SEARCH_RESULT_TYPE.QUICK_NOTES) return dispatch(showQuickNotesMatches(phrase));
    const firstMatchIds = result.matchElementIds.filter((id) => id !== result.id).slice(0, 1);
    setFocusIndex(index);
    dispatch(noteResultLinks([{ ...result, _id: result.id }]));
    dispatch(navigateToBoardResultUrl(result.id, phrase, firstMatchIds));
  }

  function changeText(newText: string) {
    setFocusIndex(INPUT_FOCUS_INDEX);
    onTextChange(newText);
  }

  useListKeyboardManager(
    () => setFocusIndex(Math.max(focusIndex - 1, INPUT_FOCUS_INDEX)),
    () => setFocusIndex(Math.min(focusIndex + 1, results.length - 1)),
    () => (error && focusIndex === INPUT_FOCUS_INDEX ? retry() : open(Math.max(focusIndex, 0))),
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
            isFocused={index === focusIndex}
            onOpen={() => open(index)}
          />
        ))}
        {query && !isLoading && !error && results.length === 0 && <SearchResultsListEmpty query={query} />}
      </div>
    </search>
  );
}
