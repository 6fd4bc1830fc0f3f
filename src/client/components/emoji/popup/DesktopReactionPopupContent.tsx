import { type CSSProperties, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { useObserveWindowSize } from '#client/utils/dom/useObserveWindowSize.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { keepKeys } from '#client/utils/react/controlEvents.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { isAsyncEntityError } from '#client/utils/services/http/asyncResource/asyncResourceUtils.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import type { EmojiRecord } from '#common/reactions/emoji.ts';
import { Spinner } from '../../loaders/Spinner.tsx';
import { EmojiImage } from '../EmojiImage.tsx';
import { fetchEmojiData } from '../emojiDataActions.ts';
import { getEmojiData, getEmojiResource } from '../emojiDataUtil.ts';
import { ReactionPopupMenu } from './ReactionPopupMenu.tsx';
import { ReactionPopupRow } from './ReactionPopupRow.tsx';
import { pickEmoji } from './reactionPopupActions.ts';
import { ROW_HEIGHT } from './reactionPopupConstants.ts';
import { getRecentlyUsed, getSelectedReactionIds, getSkinTone } from './reactionPopupSelector.ts';
import { getColumnCount, getEmojisRowData } from './reactionPopupUtil.ts';
import './ReactionPopup.scss';

/** How far below the top of the list a row tells which section is being looked at. */
const READING_DEPTH = 150;
/** The rows that are drawn around that one: those that the list shows at its tallest, and ten beyond each edge. */
const ROWS_ABOVE = 15;
const ROWS_BELOW = 25;

type Props = {
  /** The ids of elements and comments. */
  elementIds: string[];
  /** Without it the picker stays open after a pick. */
  closePopup?: () => void;
};

function useEmojiData() {
  const dispatch = useAppDispatch();
  const emojiData = useAppSelector(getEmojiData);
  const resource = useAppSelector(getEmojiResource);
  const load = useCallback(() => void dispatch(fetchEmojiData()).catch(ignoreFetchFailure), [dispatch]);
  useEffect(() => {
    if (emojiData.length === 0) load();
  }, [emojiData, load]);
  const hasFailed = isAsyncEntityError(resource);
  useRetryOnceConnected(hasFailed, load);
  return { emojiData, failure: hasFailed && describeFailure(resource?.error, 'The emojis could not be loaded.') };
}

export function DesktopReactionPopupContent({ elementIds, closePopup }: Props) {
  const store = useAppStore();
  const { emojiData, failure } = useEmojiData();
  const skinTone = useAppSelector(getSkinTone);
  const selectedCodes = useAppSelector((state) => getSelectedReactionIds(state, elementIds), shallowEqual);
  // The recent emojis stay as they were on opening: a pick must not move the rows under the pointer.
  const [counts] = useState(() => getRecentlyUsed(store.getState()));
  const [filter, setFilter] = useState('');
  const [readIndex, setReadIndex] = useState(0);
  /** Near the end of the list the chosen section does not come to the top. It counts until somebody scrolls on. */
  const [chosen, setChosen] = useState<{ section: string; scrollTop?: number }>();
  const listRef = useRef<HTMLDivElement>(null);
  const [windowWidth] = useObserveWindowSize();
  const columnCount = getColumnCount(useAppSelector(selectIsMobileAppMode), windowWidth);
  const rows = useMemo(
    () => getEmojisRowData(emojiData, counts, filter, columnCount),
    [emojiData, counts, filter, columnCount],
  );
  const lastRow = rows.at(-1);

  function handleFilter(text: string) {
    setFilter(text);
    setReadIndex(0);
    setChosen(undefined);
    listRef.current?.scrollTo({ top: 0 });
  }

  function chooseSection(section: string) {
    listRef.current?.scrollTo({ top: rows.find(({ key }) => key === section)?.top });
    setChosen({ section, scrollTop: listRef.current?.scrollTop });
  }

  function followScroll() {
    const scrollTop = listRef.current?.scrollTop ?? 0;
    if (scrollTop !== chosen?.scrollTop) setChosen(undefined);
    // At the very top it is the first section, however short.
    const depth = scrollTop > 0 ? scrollTop + READING_DEPTH : 0;
    setReadIndex(rows.findLastIndex(({ top }) => top <= depth));
  }

  const handlePick = useCallback(
    (emoji: EmojiRecord) => {
      store.dispatch(pickEmoji(elementIds, emoji));
      closePopup?.();
    },
    [store, elementIds, closePopup],
  );

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only holds back the keys of the controls inside
    <div
      className="DesktopReactionPopupContent"
      style={{ '--column-count': columnCount } as CSSProperties}
      onKeyDown={keepKeys}
    >
      <ReactionPopupMenu
        rows={rows}
        currentSection={chosen?.section ?? rows[readIndex]?.section}
        onChooseSection={chooseSection}
        onFilter={handleFilter}
      />
      {lastRow ? (
        <div ref={listRef} className="emoji-list" onScroll={followScroll}>
          <div style={{ height: lastRow.top + ROW_HEIGHT }}>
            {rows.slice(Math.max(0, readIndex - ROWS_ABOVE), readIndex + ROWS_BELOW).map((row) => (
              <ReactionPopupRow
                key={row.key}
                row={row}
                skinTone={skinTone}
                selectedCodes={selectedCodes}
                onPick={handlePick}
              />
            ))}
          </div>
        </div>
      ) : (
        <div className="no-results">
          {emojiData.length === 0 ? (
            failure || <Spinner />
          ) : (
            <>
              No emoji found <EmojiImage emojiCode="1F614" />
            </>
          )}
        </div>
      )}
    </div>
  );
}
