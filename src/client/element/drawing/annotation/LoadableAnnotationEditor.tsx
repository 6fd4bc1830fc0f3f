/*
 * Shows the annotation editor, through a lazy view, while annotation mode is on.
 */
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getAnnotationEditedElementId, getIsAnnotationModeEnabled } from './annotationSelector.ts';
import { loadAnnotationEditor } from './loadableAnnotationViews.ts';

const AnnotationEditor = lazyView(loadAnnotationEditor, 'AnnotationEditor');

export function LoadableAnnotationEditor({ boardId }: { boardId: string }) {
  const isEnabled = useAppSelector(getIsAnnotationModeEnabled);
  const elementId = useAppSelector(getAnnotationEditedElementId);
  // The key mounts a new editor for another annotation, so that no strokes or grid size carry
  // over.
  return isEnabled && <AnnotationEditor key={elementId} {...{ boardId, elementId }} />;
}
