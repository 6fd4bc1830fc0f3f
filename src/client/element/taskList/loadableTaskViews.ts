import { lazyView } from '../../routing/lazyView.tsx';

export const LoadableTaskContainer = lazyView(() => import('../task/TaskContainer.tsx'), 'TaskContainer');

export const LoadableTaskPresentational = lazyView(
  () => import('../task/TaskPresentational.tsx'),
  'TaskPresentational',
);

/** The list loads together with its rows: else it would first be drawn and measured without them. */
export const LoadableTaskListContainer = lazyView(async () => {
  const [views] = await Promise.all([
    import('./TaskListContainer.tsx'),
    LoadableTaskContainer.preload(),
    LoadableTaskPresentational.preload(),
  ]);
  return views;
}, 'TaskListContainer');

export const LoadableTaskListPresentational = lazyView(
  () => import('./TaskListPresentational.tsx'),
  'TaskListPresentational',
);

/** Fetches all that a new list needs to take the first key. */
export const preloadTaskEditing = () =>
  Promise.allSettled([
    LoadableTaskListContainer.preload(),
    LoadableTaskListPresentational.preload(),
    import('../task/editor/lazyTaskEditor.ts').then(({ lazyTaskEditor }) => lazyTaskEditor.load()),
  ]);
