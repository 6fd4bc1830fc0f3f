import { useCloseBlocker } from '../../app/useCloseBlocker.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { selectUnsavedCommentsOnCurrentBoardCount } from './store/commentsInputSelector.ts';

const CLOSE_MESSAGE = {
  title: 'Unsaved comments',
  message: 'Unsaved comments will be lost if you close this window',
  isKept: true,
};

/** Has the browser, or the desktop shell, ask before the window closes on a comment that was not sent. */
export function UnsavedCommentWindowCloseBlocker() {
  const hasUnsaved = useAppSelector((state) => selectUnsavedCommentsOnCurrentBoardCount(state) > 0);
  useCloseBlocker(hasUnsaved ? CLOSE_MESSAGE : undefined);
  return null;
}
