import { useEffect, useEffectEvent, useState } from 'react';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { isColumn } from '#common/elements/utils/elementTypeUtils.ts';
import { forgetTaking } from '../element/editing/currentlyEditingActions.ts';
import { getEditTakerId } from '../element/editing/currentlyEditingSelector.ts';
import { getIsElementOpenInModal } from '../element/modal/elementModalCommonSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { Toast } from '../structural/toast/Toast.tsx';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { showHolder } from '../user/userActivity/ElementUserTag.tsx';
import { getUserFromUserIdSelector } from '../user/usersSelector.ts';
import { getFirstName } from '../user/userUtil.ts';
import { getKeyNames, isTyping, isUndo, typesCharacter } from '../utils/keyboard/keyBindings.ts';
import { isMidSentence, noteWriting } from '../utils/keyboard/useWriting.ts';
import { findBoardOrFold } from './departedElementsMiddleware.ts';
import { getRemoteHolderId } from './remoteSelectedElementsSelector.ts';
import './EditTakenToast.scss';

function getTakerName(state: RootState, elementId: string) {
  const userId = getEditTakerId(state, elementId);
  if (userId === getCurrentUserId(state)) return 'Another window';
  return getFirstName(getUserFromUserIdSelector(state, { userId }), 'Someone');
}

/** Where somebody has put the element, if it has left the board. */
function getRemoval(state: RootState, elementId: string) {
  if (isElementInTrash(getElements(state), elementId)) return 'moved what you were working on to the trash';
  if (isColumn(findBoardOrFold(state, elementId))) return 'hidden what you were working on in a collapsed column';
  return undefined;
}

/** An element that is open by itself stays the other's until it is closed, even if that is this user in another window. */
const isHeldInModal = (state: RootState, elementId: string) =>
  getIsElementOpenInModal(state, { elementId }) && !!getRemoteHolderId(state, elementId);

/** What Control gives another meaning here, on the board or in a text, than in the browser. */
const OWN_COMMANDS = /^([abdfijksuyz\\,.[\]=0-]|plus)$/;

/** The browser's own commands, such as F5 and Control with R, go on working. */
function isForBrowser(event: KeyboardEvent) {
  const isCommand = event.ctrlKey || event.metaKey;
  return isCommand ? !getKeyNames(event).some((name) => OWN_COMMANDS.test(name)) : /^F\d/.test(event.key);
}

/**
 * Tells whoever is writing in an element that somebody has taken it over. The rest of the sentence is meant neither for the
 * board nor for a button, so the keys do nothing until a press, Escape, or after a pause a Tab or an undo: before that they
 * are part of the text, as in a table.
 */
export function EditTakenToast({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const name = useAppSelector((state) => getTakerName(state, elementId));
  const isHeld = useAppSelector((state) => isHeldInModal(state, elementId));
  const removal = useAppSelector((state) => getRemoval(state, elementId));
  // It was no taking over, also when the element comes back.
  const [lastRemoval, setLastRemoval] = useState(removal);
  if (removal && removal !== lastRemoval) setLastRemoval(removal);
  const [isSeen, setIsSeen] = useState(false);

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape') setIsSeen(true);
    // Whoever has gone on to another field, such as the search, writes on there.
    if (isTyping(event)) return;
    if (!isMidSentence() && isUndo(event)) return setIsSeen(true);
    event.stopImmediatePropagation();
    const isGoingOn = event.key === 'Tab' && !isMidSentence();
    if (typesCharacter(event)) noteWriting();
    if (!isGoingOn && !isForBrowser(event)) event.preventDefault();
    if (!isGoingOn) return;
    // The tag has a button to take the element back, to which Tab goes on.
    showHolder(document.querySelector(`.Element[data-element-id="${elementId}"]`));
    setIsSeen(true);
  });

  useEffect(() => {
    if (isSeen) return;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener('keydown', (event) => handleKey(event), options);
    window.addEventListener('pointerdown', () => setIsSeen(true), options);
    return () => listening.abort();
  }, [isSeen]);

  useEffect(() => {
    if (isSeen && !isHeld) dispatch(forgetTaking(elementId));
  }, [dispatch, isSeen, isHeld, elementId]);

  return (
    !isSeen && (
      <Toast className="EditTakenToast" role="alert">
        {`${name} has ${lastRemoval ?? 'taken over what you were working on'}`}
      </Toast>
    )
  );
}
