import { LoadableCommentThreadContainer } from './comment/loadableCommentViews.ts';
import { LoadableTableContainer } from './table/loadableTableViews.ts';
import { LoadableTaskListContainer } from './taskList/loadableTaskViews.ts';

/**
 * Fetches the views that most boards need besides notes. A guest's browser has none yet, and asks for a token first.
 */
export function preloadGuestViews() {
  for (const view of [LoadableTaskListContainer, LoadableTableContainer, LoadableCommentThreadContainer])
    void view.preload();
}
