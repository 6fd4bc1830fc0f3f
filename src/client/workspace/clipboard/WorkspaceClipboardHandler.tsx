import { useEffect } from 'react';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { DataTransferType } from '#common/media/mimeTypeConstants.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { pasteOrTell } from '../../components/error/pasteOrTell.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { AppMiddlewareApi } from '../../store/storeTypes.ts';
import { isInTextField, isTyping } from '../../utils/keyboard/keyBindings.ts';
import { watchLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { loadForStep } from '../../utils/undoRedo/comingSteps.ts';
import { noteDoneWithoutStep } from '../../utils/undoRedo/undoRedoActions.ts';
import { UndoNotice } from '../../utils/undoRedo/undoRedoConstants.ts';
import { onBoard } from '../shortcuts/shortcutConditions.ts';
import { blockTemplateInteractionSelector } from '../workspaceSelector.ts';
import { type ClipboardOperation, endReplacedCut } from './clipboardActions.ts';
import { MOVED_CUT, PENDING_CUT_KEY } from './clipboardConstants.ts';
import { getHasPendingCut } from './clipboardSelectors.ts';
import { saveSelectionToClipboard } from './clipboardUtils.ts';
import type { PastedData } from './pasteActions.ts';

const MIDDLE_BUTTON = 1;

/** In milliseconds: within this time of its release, the middle button has pasted. Nobody is through a menu as soon. */
const MIDDLE_PASTE_TIME = 300;

const readPastedData = (data: DataTransfer): PastedData => ({
  payload: data.getData(DataTransferType.ELEMENTS),
  html: data.getData(DataTransferType.HTML),
  text: data.getData(DataTransferType.PLAIN_TEXT) || data.getData(DataTransferType.URI_LIST),
  files: [...data.files],
});

function listenToClipboard({ dispatch, getState }: AppMiddlewareApi) {
  const isForBoard = (event: Event) =>
    !event.defaultPrevented &&
    !isTyping(event) &&
    onBoard(getState(), event) &&
    !blockTemplateInteractionSelector(getState());

  const handleSave = (operation: ClipboardOperation) => (event: ClipboardEvent) => {
    if (isForBoard(event) && dispatch(saveSelectionToClipboard(operation, event.clipboardData))) event.preventDefault();
  };

  // On Linux a release of the middle button pastes whatever text was last selected. Outside any field that goes to the
  // caret, wherever it is, or to the board.
  let middleReleaseTarget: EventTarget | null = null;
  function handleMouseUp({ button, target }: MouseEvent) {
    middleReleaseTarget = button === MIDDLE_BUTTON ? target : null;
    if (middleReleaseTarget) setTimeout(() => (middleReleaseTarget = null), MIDDLE_PASTE_TIME);
  }

  /** Programs copy a picture of a text along with it, and browsers the markup of a picture. */
  function holdsNoText(data: DataTransfer) {
    const { payload, html, text, files } = readPastedData(data);
    return !text.trim() && (files.length > 0 || !!payload || html.includes('<img'));
  }

  function pasteOnBoard(event: ClipboardEvent, clipboardData: DataTransfer) {
    event.preventDefault();
    const data = readPastedData(clipboardData);
    const loadPaste = () => loadForStep(() => import('./pasteActions.ts'));
    void dispatch(pasteOrTell(async () => dispatch((await loadPaste()).pasteData(data))));
  }

  /** Comes ahead of the fields, which would put nothing in place of the marked words. */
  function keepFromText(event: ClipboardEvent) {
    const { target, clipboardData } = event;
    if (middleReleaseTarget && !isInTextField(middleReleaseTarget)) {
      event.preventDefault();
      event.stopPropagation();
      return;
    }
    if (!clipboardData) return;
    dispatch(endReplacedCut(clipboardData.getData(DataTransferType.ELEMENTS)));
    if (!isTyping(event) || !holdsNoText(clipboardData)) return;
    event.stopPropagation();
    // Whoever searches for a picture has found one elsewhere.
    if (target instanceof Element && target.closest('.ImageSearchPopup')) return pasteOnBoard(event, clipboardData);
    event.preventDefault();
    dispatch(openErrorNotice({ errorNoticeId: ELEMENT_ERROR.FILE_PASTED_INTO_TEXT }));
  }

  function handlePaste(event: ClipboardEvent) {
    if (middleReleaseTarget || !event.clipboardData || !isForBoard(event)) return;
    pasteOnBoard(event, event.clipboardData);
  }

  function followOtherTabs(pendingSave: string) {
    if (pendingSave === MOVED_CUT && getHasPendingCut(getState()))
      dispatch(noteDoneWithoutStep(UndoNotice.PASTED_ELSEWHERE));
    dispatch(endReplacedCut(pendingSave));
  }

  // The window is listened to, so that whatever lies nearer to an event can keep it.
  const listening = new AbortController();
  const stopWatching = watchLocalStorageItem(PENDING_CUT_KEY, followOtherTabs);
  listening.signal.addEventListener('abort', stopWatching);
  window.addEventListener('copy', handleSave('copy'), { signal: listening.signal });
  window.addEventListener('cut', handleSave('cut'), { signal: listening.signal });
  window.addEventListener('paste', keepFromText, { signal: listening.signal, capture: true });
  window.addEventListener('paste', handlePaste, { signal: listening.signal });
  window.addEventListener('mouseup', handleMouseUp, { signal: listening.signal, capture: true });
  window.addEventListener('keydown', () => (middleReleaseTarget = null), { signal: listening.signal, capture: true });
  return () => listening.abort();
}

export function WorkspaceClipboardHandler() {
  const store = useAppStore();
  useEffect(() => listenToClipboard(store), [store]);
  return null;
}
