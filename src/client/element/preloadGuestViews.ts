import { LoadableCommentThreadContainer } from './comment/loadableCommentViews.ts';
import { LoadableTableContainer } from './table/loadableTableViews.ts';
import { LoadableTaskListContainer } from './taskList/loadableTaskViews.ts';

/** Of what most boards hold besides notes. A guest's browser has kept none of it, and asks for a token first. */
export function preloadGuestViews() {
  for (const view of [LoadableTaskListContainer, LoadableTableContainer, LoadableCommentThreadContainer])
    void view.preload();
}
