import { useSyncExternalStore } from 'react';
import type { PathStore } from '../pathStore.ts';
import { withoutDotsAt } from '../pathUtils.ts';
import { type CanvasModeProps, DrawingEditorCanvasSvg, type PointerInput } from './DrawingEditorCanvasSvg.tsx';
import { DrawingPath, DrawingPathList } from './DrawingPath.tsx';

/** The one view that a new point redraws. */
function CurrentPath({ store }: { store: PathStore }) {
  const path = useSyncExternalStore(store.subscribe, store.getCurrentPath);
  return path && <DrawingPath path={path} isUnfinished />;
}

export function DrawingEditorCanvasDrawMode(props: CanvasModeProps) {
  const { store, paths, pen, saveAndClose } = props.editor;

  function finishAt({ point, reach }: PointerInput) {
    store.setPaths(withoutDotsAt(store.getPaths(), point, reach));
    saveAndClose();
  }

  return (
    <DrawingEditorCanvasSvg
      {...props}
      className="DrawingEditorCanvasDrawMode"
      onPress={({ point, unitsPerPixel }) => store.beginPath(point, pen, unitsPerPixel)}
      onDrag={({ trail }) => store.appendPoints(trail, pen.strokeColor)}
      onRelease={store.endPath}
      onCancel={store.cancelPath}
      onMouseDoubleClick={finishAt}
    >
      <DrawingPathList paths={paths} />
      <CurrentPath store={store} />
    </DrawingEditorCanvasSvg>
  );
}
