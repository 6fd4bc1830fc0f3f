import { lazyView } from '#client/routing/lazyView.tsx';

export const LoadableAnnotationContainer = lazyView(() => import('./AnnotationContainer.tsx'), 'AnnotationContainer');
export const LoadableAnnotation = lazyView(() => import('./Annotation.tsx'), 'Annotation');

/** With the views that show what is saved: it would vanish until they have come, on a broken line for long. */
export async function loadAnnotationEditor() {
  const views = [LoadableAnnotationContainer, LoadableAnnotation].map((view) => view.preload());
  const [module] = await Promise.all([import('./AnnotationEditor.tsx'), ...views]);
  return module;
}
