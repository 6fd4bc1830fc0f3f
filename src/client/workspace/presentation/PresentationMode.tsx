import { type MouseEvent as ReactMouseEvent, useEffect, useLayoutEffect, useRef } from 'react';
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { isCurrentBoardRoot } from '../../element/board/boardSelector.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import { getElement, getElements } from '../../element/selectors/elementSelector.ts';
import { useBackLayer } from '../../routing/useBackLayer.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { breadcrumbSelector } from '../breadcrumbs/breadcrumbSelector.ts';
import { dispatchNavigateUpHierarchy } from '../shortcuts/navigationKeyboardShortcutActions.ts';
import { FocusModeElement } from './FocusModeElement.tsx';
import { getElementToFocus } from './focusModeUtils.ts';
import {
  endPresentationMode,
  focusElementAppearing,
  focusElementDisappearing,
  focusElementInactive,
} from './presentationActions.ts';
import { getFocusedElementId, getFocusModeStatus } from './presentationSelector.ts';
import './PresentationMode.scss';

function PresentationModeFullScreenHandler() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const handleChange = () => {
      if (!document.fullscreenElement) dispatch(endPresentationMode());
    };
    document.addEventListener('fullscreenchange', handleChange);
    return () => document.removeEventListener('fullscreenchange', handleChange);
  }, [dispatch]);

  return null;
}

/** One listener ahead of all elements, so that none of them needs to know of presentations. */
function useFocusOnClick() {
  const store = useAppStore();

  // The listener is there with the first drawing: whoever sees that the presentation has begun may click at once.
  useLayoutEffect(() => {
    function handleClick(event: MouseEvent) {
      const elementId = getElementToFocus(store.getState(), event);
      if (!elementId) return;
      event.stopPropagation();
      event.preventDefault();
      store.dispatch(deselectAllElements());
      store.dispatch(focusElementAppearing(elementId));
    }
    document.addEventListener('click', handleClick, true);
    return () => document.removeEventListener('click', handleClick, true);
  }, [store]);
}

function PresentationModeFocusLayer({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const layerRef = useRef<HTMLDivElement>(null);
  const focusedElementId = useAppSelector(getFocusedElementId);
  const element = useAppSelector((state) => getElement(getElements(state), focusedElementId));
  const status = useAppSelector(getFocusModeStatus);
  const isEditing = useAppSelector(isCurrentlyEditing);
  const isShown = !!element && !isLocationInTrash(getLocation(element));

  function leave() {
    dispatch(finishCurrentEditing());
    dispatch(deselectAllElements());
    // What was being written is read once more before it goes.
    if (!isEditing) dispatch(focusElementDisappearing());
  }
  useEscapeLayer(isShown, leave, layerRef);
  useBackLayer(isShown, leave);

  // The enlarged element takes the focus, so that the keys scroll it and not the board behind it.
  useEffect(() => {
    if (isShown && !isEditing) layerRef.current?.focus({ preventScroll: true });
    if (!isShown && focusedElementId) dispatch(focusElementInactive());
  }, [dispatch, isShown, isEditing, focusedElementId]);

  if (!isShown) return null;

  const handleClick = ({ target, currentTarget }: ReactMouseEvent) => {
    if (status === 'ACTIVE' && target === currentTarget) leave();
  };

  return (
    // biome-ignore lint/a11y: Escape does the same
    <div
      ref={layerRef}
      className={classNames('PresentationModeFocusLayer presentation-mode-focus-overlay', status.toLowerCase())}
      role="dialog"
      aria-modal="true"
      aria-label={getElementDisplayName(getElementType(element))}
      tabIndex={-1}
      onClick={handleClick}
    >
      <FocusModeElement element={element} boardId={currentBoardId} />
    </div>
  );
}

/** Mounted for as long as the presentation lasts. */
export function PresentationMode({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const canGoUp = useAppSelector(
    (state) =>
      !isCurrentBoardRoot(state) && (!getCurrentUserIsGuest(state) || breadcrumbSelector(state).path.length > 1),
  );
  const isEditing = useAppSelector(isCurrentlyEditing);
  const focusedElementId = useAppSelector(getFocusedElementId);
  const end = () => dispatch(endPresentationMode());
  useFocusOnClick();
  // Only a window that was refused the full screen needs this: in full screen the browser takes Escape itself.
  useEscapeLayer(!isEditing && !focusedElementId, end);

  return (
    <>
      <PresentationModeFullScreenHandler />
      <div className="PresentationControls">
        {canGoUp && <Button onClick={() => dispatch(dispatchNavigateUpHierarchy())}>Parent board</Button>}
        <Button onClick={end}>Stop presenting</Button>
      </div>
      <PresentationModeFocusLayer currentBoardId={currentBoardId} />
    </>
  );
}
