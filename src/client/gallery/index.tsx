// A page for developers, at /gallery/ under `npm run dev`. The release build has no entry for it.
import '../scss/index.scss';
import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { createAppStore } from '../store/createAppStore.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { Gallery } from './Gallery.tsx';

const modules = import.meta.glob<Record<string, ComponentType>>('../**/*.gallery.tsx');

// `?only=buttons` loads the files whose path holds that text.
const only = new URLSearchParams(location.search).get('only') ?? '';
const loaded = await Promise.all(
  Object.entries(modules)
    .filter(([path]) => path.includes(only))
    .map(([, load]) => load()),
);

const mountNode = document.getElementById('app');
if (mountNode) {
  createRoot(mountNode).render(
    <Provider store={createAppStore([createThunkMiddleware()])}>
      <Gallery sections={loaded.flatMap((module) => Object.entries(module))} />
    </Provider>,
  );
}
