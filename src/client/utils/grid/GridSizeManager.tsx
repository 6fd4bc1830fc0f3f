import { useLayoutEffect } from 'react';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getIsTouchSelector, getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { isBoardPreviewEnabledSelector } from '../../workspace/boardPreview/boardPreviewSelector.ts';
import { setGridSize } from './gridActions.ts';
import { getGridSizeName, getIsGridSizeInitialized } from './gridSizeSelector.ts';
import { setGridSizeLocalStorage } from './gridSizeStorageService.ts';
import { chooseGridSize, getGridSizeBodyClassName } from './gridUtils.ts';

/** Remembers the grid size and publishes it as a class of the document, which makes one rem one grid unit. */
export function GridSizeManager() {
  const dispatch = useAppDispatch();
  const isInitialized = useAppSelector(getIsGridSizeInitialized);
  const name = useAppSelector(getGridSizeName);
  const isTouch = useAppSelector(getIsTouchSelector);
  const isRemembered = useAppSelector(
    (state) => !isPlatformIframe(getPlatformDetailsSelector(state)) && !isBoardPreviewEnabledSelector(state),
  );

  useLayoutEffect(() => {
    if (isInitialized) return;
    const row = chooseGridSize(window.screen, isTouch);
    dispatch(setGridSize(row.size, row.name));
  }, [dispatch, isInitialized, isTouch]);

  useLayoutEffect(() => {
    if (!isInitialized) return;
    if (isRemembered) setGridSizeLocalStorage(name);

    const className = getGridSizeBodyClassName(name);
    document.documentElement.classList.add(className);
    document.body.classList.add(className);
    return () => {
      document.documentElement.classList.remove(className);
      document.body.classList.remove(className);
    };
  }, [isInitialized, isRemembered, name]);

  return null;
}
