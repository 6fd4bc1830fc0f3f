import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { Toast } from '../structural/toast/Toast.tsx';
import { selectUndoNotice } from '../utils/undoRedo/undoRedoSelector.ts';
import { showUndoNotice } from '../utils/undoRedo/undoRedoStackActions.ts';

const SHOW_TIME = 5 * SECOND;

/** Says for a moment why an undo has left something as it is. */
export function UndoNoticeToast() {
  const dispatch = useAppDispatch();
  const notice = useAppSelector(selectUndoNotice);

  useEffect(() => {
    const timer = setTimeout(() => dispatch(showUndoNotice(null)), SHOW_TIME);
    return () => clearTimeout(timer);
  }, [dispatch]);

  return <Toast>{notice}</Toast>;
}
