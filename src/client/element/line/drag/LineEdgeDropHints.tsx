import { classNames } from '#client/utils/classNames.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeOutline, type LineSetting } from '../utils/lineAims.ts';
import type { DraggedEdge } from './draggedEdge.ts';
import './LineEdgeDropHints.scss';

type HintsProps = { line: ImQVElement; drag: DraggedEdge & { grip: LineEdgeName }; setting: LineSetting };

/** Rings the element that would take the dragged edge, and shows where a pinned edge snaps. */
export function LineEdgeDropHints({ line, drag, setting }: HintsProps) {
  const rect = getEdgeOutline(line, drag.grip, setting)?.rects[0];
  if (!rect) return null;

  const { left, top, width, height } = rect;
  return (
    <>
      <div
        className={classNames('LineDropTarget line-edge-can-drop', {
          'connect-inside line-edge-connect-inside': drag.newPosition.fixed,
        })}
        style={{ left, top, width, height }}
      />
      {drag.snapPoints?.map(({ x, y }) => (
        <div key={`${x} ${y}`} className="LineEdgeSnapPointGuide guide-ring" style={{ left: x, top: y }} />
      ))}
    </>
  );
}
