import { Fragment, type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { SelectionMarquee } from '#client/canvas/selection/SelectionMarquee.tsx';
import { handleMultiSelectElement } from '#client/element/selection/elementSelectionActions.ts';
import { getSelectedElementIdSet } from '#client/element/selection/selectedElementsSelector.ts';
import { selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getEventSelectionMode, SelectionMode } from '#client/element/selection/selectionUtils.ts';
import { getCurrentFocus } from '#client/focus/focusSelector.ts';
import { OrchestratedList } from '#client/list/OrchestratedList.tsx';
import { startListMarquee } from '#client/list/startListMarquee.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { isTyping, matchesKeys } from '#client/utils/keyboard/keyBindings.ts';
import { withoutModal } from '#client/workspace/shortcuts/shortcutConditions.ts';
import { friendlyDateFormatter } from '#common/utils/friendlyDateFormatter.ts';
import type { TrashEntry } from '../store/trashSelector.ts';
import { TrashElement } from './TrashElement.tsx';
import '#client/list/List.scss';

type TrashElementListProps = { entries: TrashEntry[]; elementIds: string[]; currentBoardId: string };

const BATCH_SIZE = 10;

export function TrashElementList({ entries, elementIds, currentBoardId }: TrashElementListProps) {
  const { dispatch, getState } = useAppStore();
  const listRef = useRef<HTMLDivElement>(null);
  const [isMarqueeActive, setIsMarqueeActive] = useState(false);

  // The trash is no list of the store's, so it works out its ranges itself.
  function select(id: string, event: MouseEvent) {
    const mode = getEventSelectionMode(event);
    if (mode === SelectionMode.MULTIPLE) return dispatch(handleMultiSelectElement(id));

    const selected = getSelectedElementIdSet(getState());
    const isEnd = (each: string) => each === id || (mode === SelectionMode.RANGE && selected.has(each));
    dispatch(
      selectOnlyElements({ ids: elementIds.slice(elementIds.findIndex(isEnd), elementIds.findLastIndex(isEnd) + 1) }),
    );
  }

  const selectAll = useEffectEvent((event: KeyboardEvent) => {
    const isMeant = ['ctrl+a', 'command+a'].some((keys) => matchesKeys(event, keys)) && !isTyping(event);
    if (!isMeant || !withoutModal(getState(), event) || getCurrentFocus(getState()) !== 'TRASH') return;
    event.preventDefault();
    event.stopPropagation();
    dispatch(selectOnlyElements({ ids: elementIds }));
  });

  // The document hears of a key before the window, where the shortcut would select what lies behind.
  useEffect(() => {
    const handleKeyDown = (event: KeyboardEvent) => selectAll(event);
    document.addEventListener('keydown', handleKeyDown);
    return () => document.removeEventListener('keydown', handleKeyDown);
  }, []);

  return (
    <div ref={listRef} className={classNames('List TrashElementList', { 'selection-marquee-active': isMarqueeActive })}>
      <OrchestratedList
        childElementIds={elementIds}
        initialRenderSize={BATCH_SIZE}
        renderIncrement={BATCH_SIZE}
        batchRenderAdditionalContent
      >
        {(drawnIds) =>
          entries.slice(0, drawnIds.length).map(({ elementId, day }, index) => (
            <Fragment key={elementId}>
              {day !== entries[index - 1]?.day && (
                <h3 className="date-header">{friendlyDateFormatter({ timestamp: day })}</h3>
              )}
              <TrashElement elementId={elementId} currentBoardId={currentBoardId} onSelect={select} />
            </Fragment>
          ))
        }
      </OrchestratedList>
      <SelectionMarquee surfaceRef={listRef} start={startListMarquee} setSelectionMarqueeActive={setIsMarqueeActive} />
    </div>
  );
}
