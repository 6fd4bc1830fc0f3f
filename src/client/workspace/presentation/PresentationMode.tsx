import { type MouseEvent as ReactMouseEvent, useEffect, useLayoutEffect } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { isCurrentBoardRoot } from '../../element/board/boardSelector.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import { getElement, getElements } from '../../element/selectors/elementSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { dispatchNavigateUpHierarchy } from '../shortcuts/navigationKeyboardShortcutActions.ts';
import { FocusModeElement } from './FocusModeElement.tsx';
import { getElementToFocus } from './focusModeUtils.ts';
import { endPresentationMode, focusElementAppearing, focusElementDisappearing } from './presentationActions.ts';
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

  // With the first drawing: whoever sees that the presentation has begun may click at once.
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
  const element = useAppSelector((state) => getElement(getElements(state), getFocusedElementId(state)));
  const status = useAppSelector(getFocusModeStatus);
  const leave = () => dispatch(focusElementDisappearing());
  useEscapeLayer(!!element, leave);
  if (!element) return null;

  const handleClick = ({ target, currentTarget }: ReactMouseEvent) => {
    if (status === 'ACTIVE' && target === currentTarget) leave();
  };

  return (
    // biome-ignore lint/a11y: Escape does the same
    <div
      className={classNames('PresentationModeFocusLayer presentation-mode-focus-overlay', status.toLowerCase())}
      onClick={handleClick}
    >
      <FocusModeElement element={element} boardId={currentBoardId} />
    </div>
  );
}

/** Mounted for as long as the presentation lasts. */
export function PresentationMode({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const canGoUp = useAppSelector((state) => !isCurrentBoardRoot(state) && !getCurrentUserIsGuest(state));
  const isEditing = useAppSelector(isCurrentlyEditing);
  const end = () => dispatch(endPresentationMode());
  useFocusOnClick();
  // For a window that was refused the full screen. In it, the browser takes this key itself.
  useEscapeLayer(!isEditing, end);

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
