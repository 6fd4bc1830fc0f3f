import { type FocusEvent, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import type { CellSelectionRange } from '#common/table/tableTypes.ts';
import { TypingCatcher } from '../../components/documentEditor/TypingCatcher.tsx';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { EarlyTyping } from '../elementViewTypes.ts';
import { getCurrentCellSelections } from '../selection/selectedElementsSelector.ts';
import {
  getCurrentlyEditingEditorId,
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingElement,
  getCurrentlyEditingId,
} from './currentlyEditingSelector.ts';

function getEarlyTyping(state: RootState) {
  const editorKey = getCurrentlyEditingEditorKey(state);
  if (!editorKey) return undefined;
  const element = getCurrentlyEditingElement(state);
  const earlyTyping = getElementTypeDefinition(getElementType(element))?.earlyTyping?.[editorKey];
  return earlyTyping?.appliesTo?.(element, getCurrentlyEditingEditorId(state)) === false ? undefined : earlyTyping;
}

/** Saves what no editor has taken: the next element must not get it. Another editor of this element takes it itself. */
const saveLeftoverText =
  (id: string, { loadSave }: EarlyTyping, cells?: CellSelectionRange[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (getCurrentlyEditingId(getState()) === id) return;
    const typed = typingBufferSingleton.takeLeftover();
    if (!typed) return;
    const save = await loadOnceServed(loadSave);
    dispatch(save(id, typed, cells));
  };

function CatcherFor({ elementId, earlyTyping }: { elementId: string; earlyTyping: EarlyTyping }) {
  const dispatch = useAppDispatch();
  const [isCatching, setIsCatching] = useState(false);

  useEffect(() => {
    // An editor that is at hand takes the focus in a later render of this turn. No key can come in between.
    queueMicrotask(() => {
      if (!document.activeElement?.matches(':read-write')) flushSync(() => setIsCatching(true));
    });
  }, []);

  // The cells are no longer known when the table is left.
  const cells = useUpdatedRef(useAppSelector(getCurrentCellSelections));
  useEffect(
    () => () => void dispatch(saveLeftoverText(elementId, earlyTyping, cells.current)),
    [elementId, earlyTyping, dispatch, cells],
  );

  const handOver = ({ relatedTarget }: FocusEvent) => setIsCatching(!relatedTarget);

  return isCatching && <TypingCatcher onBlur={handOver} />;
}

/** Collects what is typed into an element whose views are still on their way. They take over the typing buffer. */
export function EarlyTypingCatcher() {
  const earlyTyping = useAppSelector(getEarlyTyping);
  const elementId = useAppSelector(getCurrentlyEditingId);

  // The rest of what was typed ahead is dropped a moment after a key has ended the editing: no editor is left for it.
  useEffect(() => {
    if (elementId) return;
    const timer = setTimeout(typingBufferSingleton.clear);
    return () => clearTimeout(timer);
  }, [elementId]);

  return elementId && earlyTyping && <CatcherFor key={elementId} elementId={elementId} earlyTyping={earlyTyping} />;
}
