import { xor } from 'es-toolkit';
import { useRef, useState } from 'react';
import type { FreehandPoint } from '#common/drawings/drawingModel.ts';
import { getPathsAtPoint, getPathsInRect, movePaths } from '#common/drawings/pathGeometry.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { type CanvasModeProps, DrawingEditorCanvasSvg, type PointerInput } from './DrawingEditorCanvasSvg.tsx';
import { DrawingPath, PathHalo } from './DrawingPath.tsx';

type Gesture = { kind: 'move' | 'marquee'; from: FreehandPoint; to: FreehandPoint; keptIds: string[] };

const getOffset = ({ from, to }: Gesture) => getPoint(to[0] - from[0], to[1] - from[1]);

function getMarquee({ from, to }: Gesture) {
  const [x, y] = [Math.min(from[0], to[0]), Math.min(from[1], to[1])];
  return { x, y, width: Math.abs(to[0] - from[0]), height: Math.abs(to[1] - from[1]) };
}

/** A press on a stroke selects and drags it; one beside the strokes draws a marquee. Shift toggles strokes. */
export function DrawingEditorCanvasSelectMode(props: CanvasModeProps) {
  const { store, paths, pen, selectedIds, select } = props.editor;
  const [gesture, setGesture] = useState<Gesture>();
  /** The gesture runs ahead of what is drawn: a busy browser reports the release before it draws the last movement. */
  const latestGesture = useRef<Gesture>(undefined);

  function changeGesture(changed?: Gesture) {
    latestGesture.current = changed;
    setGesture(changed);
  }

  function getMarqueeIds(marquee: Gesture) {
    const hitIds = getPathsInRect(paths, asRect(getMarquee(marquee))).map(({ id }) => id);
    return new Set(xor(marquee.keptIds, hitIds));
  }

  function handlePress({ point, reach, isAdding }: PointerInput) {
    const id = getPathsAtPoint(paths, point, reach).at(-1)?.id;
    if (id && isAdding) return select(new Set(xor([...selectedIds], [id])));

    if (id && !selectedIds.has(id)) select(new Set([id]));
    if (!id && !isAdding) select(new Set());
    changeGesture({ kind: id ? 'move' : 'marquee', from: point, to: point, keptIds: isAdding ? [...selectedIds] : [] });
  }

  function handleDrag({ point }: PointerInput) {
    if (latestGesture.current) changeGesture({ ...latestGesture.current, to: point });
  }

  function handleRelease({ reach }: PointerInput) {
    const finished = latestGesture.current;
    changeGesture(undefined);
    if (finished?.kind === 'marquee') select(getMarqueeIds(finished));
    if (finished?.kind !== 'move') return;

    const offset = getOffset(finished);
    // A way this short is no drag: a click is seldom quite still.
    if (Math.hypot(offset.x, offset.y) >= reach / 4) store.setPaths(movePaths(offset, paths, selectedIds));
  }

  const shownIds = gesture?.kind === 'marquee' ? getMarqueeIds(gesture) : selectedIds;
  const offset = gesture?.kind === 'move' && getOffset(gesture);
  const transform = offset ? `translate(${offset.x}, ${offset.y})` : undefined;

  return (
    <DrawingEditorCanvasSvg
      {...props}
      className="DrawingEditorCanvasSelectMode"
      onPress={handlePress}
      onDrag={handleDrag}
      onRelease={handleRelease}
      onCancel={() => changeGesture(undefined)}
    >
      {paths.map((path) =>
        shownIds.has(path.id) ? (
          <g key={path.id} transform={transform}>
            <PathHalo path={path} canvasScale={pen.canvasScale} />
            <DrawingPath path={path} className="selected" />
          </g>
        ) : (
          <DrawingPath key={path.id} path={path} />
        ),
      )}
      {gesture?.kind === 'marquee' && <rect className="DrawingSelectionMarquee" {...getMarquee(gesture)} />}
    </DrawingEditorCanvasSvg>
  );
}
