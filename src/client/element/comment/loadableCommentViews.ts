import { lazyView } from '../../routing/lazyView.tsx';

const loadViews = () => import('./CommentThreadContainer.tsx');

export const LoadableCommentThreadPresentational = lazyView(loadViews, 'CommentThreadPresentational');

export const LoadableCommentThreadContainer = lazyView(async () => {
  // The preview is fetched early, so that the first drag shows it without a pause.
  await LoadableCommentThreadPresentational.preload();
  return loadViews();
}, 'CommentThreadContainer');
