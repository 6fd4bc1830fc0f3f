import { useCloseBlocker } from '../../app/useCloseBlocker.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { selectSocketConnection } from './socketConnectionSelector.ts';

const CLOSE_MESSAGE = {
  title: 'Unsaved changes',
  message: 'There is no room to save your last changes. They may be lost if you close this window',
  isKept: true,
};

/** Has the browser, or the desktop shell, ask before the window closes on edits that may be kept nowhere else. */
export function UnsavedEditsWindowCloseBlocker() {
  const isStorageFull = useAppSelector((state) => selectSocketConnection(state).get('isStorageFull'));
  useCloseBlocker(isStorageFull ? CLOSE_MESSAGE : undefined);
  return null;
}
