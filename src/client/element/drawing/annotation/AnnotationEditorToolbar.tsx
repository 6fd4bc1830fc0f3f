import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { classNames } from '#client/utils/classNames.ts';
import { DrawingEditorToolbar } from '../drawingEditor/toolbar/DrawingEditorToolbar.tsx';
import type { DrawingEditor } from '../drawingEditor/useDrawingEditor.ts';

/** The height of the toolbar's zone, in pixels from the bottom of the window. */
const TOOLBAR_ZONE = 120;

/** The toolbar floats over the board, and fades for a stroke that comes its way. */
export function AnnotationEditorToolbar({ editor }: { editor: DrawingEditor }) {
  const { store } = editor;
  const [isInTheWay, setIsInTheWay] = useState(false);

  useEffect(() => {
    function follow({ clientY }: PointerEvent) {
      if (store.getCurrentPath() && clientY > window.innerHeight - TOOLBAR_ZONE) setIsInTheWay(true);
    }
    window.addEventListener('pointermove', follow);
    const unsubscribe = store.subscribe(() => store.getCurrentPath() || setIsInTheWay(false));
    return () => {
      window.removeEventListener('pointermove', follow);
      unsubscribe();
    };
  }, [store]);

  return createPortal(
    <div className={classNames('AnnotationEditorToolbar', { drawing: isInTheWay })}>
      <DrawingEditorToolbar editor={editor} />
    </div>,
    document.querySelector('.Workspace') ?? document.body,
  );
}
