import { useEffect } from 'react';
import { getSelectedElementIds } from '../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { followSelection } from './stepThroughElements.ts';

/** Stands by itself, so that a selection does not redraw the canvas. */
export function SelectionFollower() {
  const dispatch = useAppDispatch();
  const selectedId = useAppSelector((state) => getSelectedElementIds(state).first());
  useEffect(() => void (selectedId && dispatch(followSelection())), [dispatch, selectedId]);
  return null;
}
