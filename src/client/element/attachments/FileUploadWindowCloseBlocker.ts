import { useCloseBlocker } from '../../app/useCloseBlocker.ts';

const CLOSE_MESSAGE = { title: 'In-progress uploads', message: 'In-progress uploads will be lost if you quit' };

/** While it is mounted, closing the tab or the desktop window asks first. */
export function FileUploadWindowCloseBlocker() {
  useCloseBlocker(CLOSE_MESSAGE);
  return null;
}
