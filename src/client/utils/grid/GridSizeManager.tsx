/*
 * Renders nothing and keeps the document's class, local storage and other tabs in step with the
 * grid size in the store. A store that was built without a screen first gets its size from the
 * window's screen, and saving and publishing wait for that. A size chosen in another tab is
 * dispatched to the store and reaches the class from there, like a local change.
 */
import { useEffect, useLayoutEffect } from 'react';
import { GRID_SIZE_LOCAL_STORAGE_KEY } from '../../platform/platformAppModeUtils.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getIsTouchSelector, getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { isBoardPreviewEnabledSelector } from '../../workspace/boardPreview/boardPreviewSelector.ts';
import { watchLocalStorageItem } from '../services/localStorage/localStorage.ts';
import { setGridSize } from './gridActions.ts';
import { GRID } from './gridConstants.ts';
import { getGridSizeName, getIsGridSizeInitialized } from './gridSizeSelector.ts';
import { setGridSizeLocalStorage } from './gridSizeStorageService.ts';
import { ALL_GRID_SIZE_CLASS_NAMES, chooseGridSize, getGridSizeBodyClassName } from './gridUtils.ts';

const DESKTOP_SIZES = [GRID.SMALL, GRID.MEDIUM, GRID.LARGE];

/** Remembers the grid size and publishes it as a class of the document, which makes one rem one grid unit. */
export function GridSizeManager() {
  const dispatch = useAppDispatch();
  const isInitialized = useAppSelector(getIsGridSizeInitialized);
  const name = useAppSelector(getGridSizeName);
  const isTouch = useAppSelector(getIsTouchSelector);
  // An embedded page or a board preview neither saves its size nor follows that of other tabs.
  const isRemembered = useAppSelector(
    (state) => !isPlatformIframe(getPlatformDetailsSelector(state)) && !isBoardPreviewEnabledSelector(state),
  );

  // A layout effect runs before the browser paints, so the placeholder size is not shown first.
  useLayoutEffect(() => {
    if (isInitialized) return;
    const row = chooseGridSize(window.screen, isTouch);
    dispatch(setGridSize(row.size, row.name));
  }, [dispatch, isInitialized, isTouch]);

  // The mobile layout has a size of its own.
  const followsOtherTabs = isRemembered && name !== GRID.MOBILE.name;
  useEffect(() => {
    if (!followsOtherTabs) return;
    return watchLocalStorageItem(GRID_SIZE_LOCAL_STORAGE_KEY, (stored) => {
      // A removed or unknown name finds no row, and neither does "mobile", so another tab cannot
      // push this one into the mobile layout.
      const row = DESKTOP_SIZES.find((each) => each.name === stored);
      if (row) dispatch(setGridSize(row.size, row.name));
    });
  }, [dispatch, followsOtherTabs]);

  useLayoutEffect(() => {
    // Until then the name is only a placeholder, and saving it would overwrite the remembered
    // size.
    if (!isInitialized) return;
    if (isRemembered) setGridSizeLocalStorage(name);

    const roots = [document.documentElement, document.body];
    for (const { classList } of roots) classList.add(getGridSizeBodyClassName(name));
    return () => {
      // Runs before the next name is added as well as on unmount, so two size classes never stand
      // side by side.
      for (const { classList } of roots) classList.remove(...ALL_GRID_SIZE_CLASS_NAMES);
    };
  }, [isInitialized, isRemembered, name]);

  return null;
}
