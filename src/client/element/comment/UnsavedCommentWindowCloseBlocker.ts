import { useEffect } from 'react';
import { electronClearCloseMessage, electronSetCloseMessage } from '#common/electron/electronActions.ts';
import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { preventDefault } from '../../utils/dom/domUtil.ts';
import { selectUnsavedCommentsOnCurrentBoardCount } from './store/commentsInputSelector.ts';

const CLOSE_MESSAGE = { title: 'Unsaved comments', message: 'Unsaved comments will be lost if you close this window' };

/** Has the browser, or the desktop shell, ask before the window closes on a comment that was not sent. */
export function UnsavedCommentWindowCloseBlocker() {
  const dispatch = useAppDispatch();
  const hasUnsaved = useAppSelector((state) => selectUnsavedCommentsOnCurrentBoardCount(state) > 0);
  const isDesktop = useAppSelector((state) => isDesktopApp(getPlatformDetailsSelector(state)));

  useEffect(() => {
    if (!hasUnsaved) return;
    const listening = new AbortController();
    window.addEventListener('beforeunload', preventDefault, { signal: listening.signal });
    if (isDesktop) dispatch(electronSetCloseMessage(CLOSE_MESSAGE));
    return () => {
      listening.abort();
      if (isDesktop) dispatch(electronClearCloseMessage());
    };
  }, [hasUnsaved, isDesktop, dispatch]);

  return null;
}
