import { lazyView } from '../../routing/lazyView.tsx';

const loadViews = () => import('./CommentThreadContainer.tsx');

export const LoadableCommentThreadPresentational = lazyView(loadViews, 'CommentThreadPresentational');

export const LoadableCommentThreadContainer = lazyView(async () => {
  // So that the preview of the first drag comes without a pause.
  await LoadableCommentThreadPresentational.preload();
  return loadViews();
}, 'CommentThreadContainer');
