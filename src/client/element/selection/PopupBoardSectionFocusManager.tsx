import { type MouseEvent, type ReactNode, type Ref, useEffect, useEffectEvent } from 'react';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { setFocusSection } from '../../focus/focusActions.ts';
import type { FocusSection } from '../../focus/focusConstants.ts';
import { getCurrentFocus } from '../../focus/focusSelector.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { finishEditingElement } from '../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getSelectedElementIds } from './selectedElementsSelector.ts';
import { deselectAllElements, deselectElements } from './selectionActions.ts';

type PopupBoardSectionFocusManagerProps = {
  section: FocusSection;
  childElementIds?: readonly string[];
  ignoredClicksSelector?: string;
  divRef?: Ref<HTMLDivElement>;
  className?: string;
  children?: ReactNode;
};

const leaveSection =
  (section: FocusSection, childElementIds: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    const selectedIds = [...getSelectedElementIds(getState())];
    const editingId = getCurrentlyEditingId(getState());
    const ids = selectedIds.filter((id) => childElementIds.includes(id));
    const editedPath = getElementPathIds(getElements(getState()), editingId);
    // A text on the board goes on after a look into the list: with its note merely selected, Backspace would delete that.
    if (editingId && editedPath.some((id) => childElementIds.includes(id))) dispatch(finishEditingElement(editingId));
    if (ids.length > 0) dispatch(deselectElements({ ids }));
    if (getCurrentFocus(getState()) === section) dispatch(setFocusSection('CANVAS'));
  };

/** Makes a popup that lists elements a section of its own for keyboard and selection. */
export function PopupBoardSectionFocusManager({
  section,
  childElementIds = [],
  ignoredClicksSelector,
  divRef,
  className,
  children,
}: PopupBoardSectionFocusManagerProps) {
  const dispatch = useAppDispatch();
  const leave = useEffectEvent((leftSection: FocusSection) => dispatch(leaveSection(leftSection, childElementIds)));

  useEffect(() => {
    dispatch(setFocusSection(section));
    return () => leave(section);
  }, [dispatch, section]);

  function onMouseDown(event: MouseEvent) {
    const isInside = (selector?: string) =>
      selector && event.target instanceof Element && event.target.closest(selector);
    if (isInside(ignoredClicksSelector)) return;
    dispatch(setFocusSection(section));
    if (!hasCommandModifier(event) && !event.shiftKey && !isInside('.Element')) dispatch(deselectAllElements());
  }

  return (
    <div ref={divRef} className={classNames('PopupBoardSectionFocusManager', className)} {...{ onMouseDown }}>
      {children}
    </div>
  );
}
