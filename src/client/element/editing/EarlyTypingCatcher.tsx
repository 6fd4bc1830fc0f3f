import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { appendPlainText } from '#common/documentEditor/jsonContentEdits.ts';
import { getTextContent, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCommentThread, isDocument, isLink, isTable, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { TypingCatcher } from '../../components/documentEditor/LiveTextLoader.tsx';
import { typingBufferSingleton } from '../../components/documentEditor/typingBufferSingleton.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isInTextField } from '../../utils/keyboard/keyBindings.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { preCommitComment } from '../comment/store/localCommentActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getCurrentlyEditingElement, getCurrentlyEditingId } from './currentlyEditingSelector.ts';

/** Of the types whose views are fetched on first use, these are edited in a text field. */
function getTypedElementId(state: RootState) {
  const element = getCurrentlyEditingElement(state);
  const isEmptyLink = isLink(element) && !getUrl(element);
  const isTyped = isEmptyLink || [isTask, isCommentThread, isDocument, isTable].some((isOfType) => isOfType(element));
  return isTyped ? getCurrentlyEditingId(state) : undefined;
}

/** Editing has ended before the element was drawn. Nothing may be left for the next one. */
const settleTypedText =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const typed = typingBufferSingleton.takeLine();
    if (!typed) return;
    const element = getElements(getState()).get(id);
    const text = appendPlainText(toTiptapContent(getTextContent(element)), typed);
    if (isTask(element)) dispatch(updateElement({ id, changes: { textContent: text } }));
    else if (isCommentThread(element)) dispatch(preCommitComment({ _id: id, text }));
  };

function CatcherFor({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const [isWaiting, setIsWaiting] = useState(false);
  const [isRelieved, setIsRelieved] = useState(false);

  useEffect(() => {
    // An editor that is at hand takes the focus in a later render of this turn. No key can come in between.
    queueMicrotask(() => {
      if (!isInTextField(document.activeElement)) flushSync(() => setIsWaiting(true));
    });
  }, []);

  useEffect(() => {
    if (!isWaiting) return;
    return () => dispatch(settleTypedText(elementId));
  }, [isWaiting, elementId, dispatch]);

  return isWaiting && !isRelieved && <TypingCatcher onBlur={({ relatedTarget }) => setIsRelieved(!!relatedTarget)} />;
}

/** Collects what is typed into an element whose views are still on their way. Its own field takes the keys over. */
export function EarlyTypingCatcher() {
  const elementId = useAppSelector(getTypedElementId);
  return elementId && <CatcherFor key={elementId} elementId={elementId} />;
}
