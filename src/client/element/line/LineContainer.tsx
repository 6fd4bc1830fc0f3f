import { type MouseEvent, type PointerEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineControl, getLineEdge, isLineLabelShown } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { elementClassNames } from '../utils/elementUtil.ts';
import { DragHandle } from './drag/DragHandle.tsx';
import { getLineHandleMode } from './drag/getLineHandleMode.ts';
import { LineEdgeDropHints } from './drag/LineEdgeDropHints.tsx';
import { useElementDragOffset } from './drag/useElementDragOffset.ts';
import { useLinePointDrag } from './drag/useLinePointDrag.ts';
import { Line } from './Line.tsx';
import { LineLabelContainer } from './label/LineLabelContainer.tsx';
import { updateLineControlPoint, updateLineEdge } from './lineActions.ts';
import { LineGhostSvg } from './svg/LineSvg.tsx';
import { useLineSetting } from './useLineSetting.ts';
import { drawnLineEnds } from './utils/drawnLineEnds.ts';
import { getLineAims, isLineFolded } from './utils/lineAims.ts';
import { toStoredPoint } from './utils/lineEdgeUtils.ts';
import { getLinePoints, getPointBeyond, type LinePointsOfInterest } from './utils/lineGeometry.ts';

/** The distance in grid units. An edge's handle stands beyond the end, so that it does not cover the arrow's head. */
const HANDLE_DISTANCE = 0.8;

function useReportDrawnEnds(elementId: string, pointsAtRest: LinePointsOfInterest | undefined, gridSize: number) {
  useLayoutEffect(() => {
    if (!pointsAtRest) return;
    const { start, end, getFreedControl } = pointsAtRest;
    const ends = { start: toStoredPoint(start, gridSize), end: toStoredPoint(end, gridSize) };
    drawnLineEnds.set(elementId, { ...ends, getFreedControl });
  });
  useLayoutEffect(() => () => void drawnLineEnds.delete(elementId), [elementId]);
}

/** Moves name tag and activity mark to the line: they stand at the element's corner, where it need not pass at all. */
function useMarksAt(lineRef: RefObject<HTMLElement | null>, { x, y }: Point) {
  useLayoutEffect(() => {
    lineRef.current?.parentElement?.style.setProperty('--line-middle', `${x}px ${y}px`);
  }, [lineRef, x, y]);
}

export function LineContainer(props: ElementContainerProps) {
  const { element, elementId, gridSize, isEditing } = props;
  const dispatch = useAppDispatch();
  const lineRef = useRef<HTMLDivElement>(null);

  function bend(control: Point | null) {
    if (control || getLineControl(element)) dispatch(updateLineControlPoint(elementId, control));
  }

  const { drag, startDrag, shownLine } = useLinePointDrag(element, {
    onDropEdge: (edge, newPosition) => unlessRefused(() => dispatch(updateLineEdge({ element, edge, newPosition }))),
    onDropControl: bend,
  });
  const getDragOffset = useElementDragOffset(element, gridSize);
  const setting = { ...useLineSetting(shownLine, gridSize), getDragOffset };
  const points = getLinePoints(getLineAims(shownLine, setting), getLineControl(shownLine), gridSize);
  const { controlPoint } = points;

  useReportDrawnEnds(elementId, drag || getDragOffset ? undefined : points, gridSize);
  useMarksAt(lineRef, controlPoint);

  const isFree = props.isEditable && !props.isLocked && !props.isRemotelySelected;
  const canReshape = isFree && !isEditing;
  const showsHandles = canReshape && props.isSingleSelected;
  const showsLabel = isEditing || isLineLabelShown(element);
  const joinsComment = LINE_EDGES.some((edge) => isCommentThread(getEdgeBranch(setting.elements, element, edge)[0]));
  const startBending = (event: PointerEvent) => startDrag(event, 'control', controlPoint);

  function getHandleMode(edge: LineEdgeName) {
    const { snapped, fixed } = getLineEdge(shownLine, edge);
    const isDragging = drag?.grip === edge;
    return getLineHandleMode({
      isDragging,
      forceShow: !!drag,
      snapped: snapped && !isDragging,
      snappedToGuide: isDragging && snapped,
      longHover: isDragging && fixed,
    });
  }

  function straighten(event: MouseEvent) {
    event.stopPropagation();
    if (canReshape) bend(null);
  }

  return (
    <Line
      id={getDomElementId(elementId)}
      ref={lineRef}
      className={elementClassNames('', props, {
        'color-target': props.isSelected,
        'joins-comment': joinsComment,
        folded: isLineFolded(shownLine, setting),
        LineDragLayer: drag,
        ConnectedElementDragLayer: drag || getDragOffset,
      })}
      line={shownLine}
      bezier={points.bezier}
      gridSize={gridSize}
      hitAreaEvents={{ ...props.elementEvents, onDoubleClick: straighten }}
    >
      {props.isSingleSelected && <LineGhostSvg ghosts={points.ghosts} />}
      {drag && drag.grip !== 'control' && <LineEdgeDropHints line={shownLine} drag={drag} setting={setting} />}
      {showsLabel && (
        <LineLabelContainer
          {...props}
          controlPoint={controlPoint}
          onPointerDown={canReshape ? startBending : undefined}
          onStraighten={isFree && getLineControl(element) ? () => bend(null) : undefined}
        />
      )}
      {showsHandles && !showsLabel && (
        <DragHandle
          pos={controlPoint}
          className={classNames(
            'ControlPointDragHandle',
            getLineHandleMode({ isDragging: drag?.grip === 'control', forceShow: !!drag }),
          )}
          onPointerDown={startBending}
          onDoubleClick={straighten}
        />
      )}
      {showsHandles &&
        LINE_EDGES.map((edge) => (
          <DragHandle
            key={edge}
            pos={getPointBeyond(points.bezier, edge, HANDLE_DISTANCE * gridSize)}
            className={classNames('EdgeDragHandle', edge, getHandleMode(edge))}
            onPointerDown={(event) => startDrag(event, edge, points[edge])}
          />
        ))}
    </Line>
  );
}
