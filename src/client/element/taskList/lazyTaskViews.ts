import { lazyView } from '../../routing/lazyView.tsx';

export const LazyTaskContainer = lazyView(async () => (await import('../task/TaskContainer.tsx')).TaskContainer);

export const LazyTaskPresentational = lazyView(
  async () => (await import('../task/TaskPresentational.tsx')).TaskPresentational,
);

/** With its rows, or it would first be drawn and measured without them. */
export const LazyTaskListContainer = lazyView(async () => {
  const [{ TaskListContainer }] = await Promise.all([
    import('./TaskListContainer.tsx'),
    LazyTaskContainer.preload(),
    LazyTaskPresentational.preload(),
  ]);
  return TaskListContainer;
});

export const LazyTaskListPresentational = lazyView(
  async () => (await import('./TaskListPresentational.tsx')).TaskListPresentational,
);

/** All that a new list needs to take the first key. */
export const preloadTaskEditing = () =>
  Promise.allSettled([
    LazyTaskListContainer.preload(),
    LazyTaskListPresentational.preload(),
    import('../task/editor/lazyTaskEditor.ts').then(({ lazyTaskEditor }) => lazyTaskEditor.load()),
  ]);
