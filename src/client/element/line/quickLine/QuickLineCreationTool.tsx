import { useMemo } from 'react';
import { canvasZoomScaleSelector } from '#client/canvas/store/canvasZoomSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { yieldToDoubleClick } from '#client/utils/dom/yieldToDoubleClick.ts';
import { globalGridSizeSelector } from '#client/utils/grid/gridSizeSelector.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ImQVElement, LineEdge } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { objectConstructorFn } from '#common/lines/index.ts';
import { getPoint, translate } from '#common/maths/geometry/point.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';
import { getCurrentBoardCanvasOriginPx } from '../../selectors/currentBoardSelector.ts';
import { DragHandle } from '../drag/DragHandle.tsx';
import { LineEdgeDropHints } from '../drag/LineEdgeDropHints.tsx';
import { useLinePointDrag } from '../drag/useLinePointDrag.ts';
import { Line } from '../Line.tsx';
import { createQuickLine } from '../lineActions.ts';
import { useLineSetting } from '../useLineSetting.ts';
import { getEdgeOutline, getLineAims } from '../utils/lineAims.ts';
import { toStoredPoint } from '../utils/lineEdgeUtils.ts';
import { getLinePoints } from '../utils/lineGeometry.ts';
import './QuickLineCreationTool.scss';

/** How far, in grid units, the line reaches that a click on the handle makes. */
const CLICKED_LINE_REACH = { x: 10, y: 0 };

/** In grid units on the screen, where the handle keeps its size: it would lie over most of anything narrower. */
const MIN_SHOWN_WIDTH = 4;

/** Likewise. Beside anything lower the handle stands off the edge if there is a grip in the corner: it would lie over it. */
const MIN_HEIGHT_AT_EDGE = 4;
const DISTANCE_FROM_EDGE = 1.3;

type QuickLineProps = { elementId: string; currentBoardId: string };

/** A line from the element that is in no store. It stands at the plane's zero, so its points are those of the plane. */
const buildDraft = ({ elementId, currentBoardId }: QuickLineProps): ImQVElement =>
  toElementRecord(
    objectConstructorFn({
      id: 'quickLine',
      location: { parentId: currentBoardId, section: BoardSection.CANVAS, position: { x: 0, y: 0 } },
      content: { start: { elementId, snapped: true } },
    }),
  );

/** The handle on the right edge of the selected element, out of which a line is drawn. */
export function QuickLineCreationTool({ elementId, currentBoardId }: QuickLineProps) {
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const zoomScale = useAppSelector(canvasZoomScaleSelector);
  const origin = useAppSelector(getCurrentBoardCanvasOriginPx);
  const draft = useMemo(() => buildDraft({ elementId, currentBoardId }), [elementId, currentBoardId]);

  const create = (end: LineEdge) => unlessRefused(() => dispatch(createQuickLine(draft, end)));
  const { drag, startDrag, shownLine } = useLinePointDrag(draft, { onDropEdge: (_edge, end) => create(end) });
  const setting = useLineSetting(shownLine, gridSize);
  const outline = getEdgeOutline(draft, 'start', setting);
  if (!outline) return null;

  const { left, right, bottom } = outline.rects[0] ?? outline.box;
  if (!drag && (right - left) * zoomScale < MIN_SHOWN_WIDTH * gridSize) return null;

  const isLow = 2 * (bottom - outline.origin.y) * zoomScale < MIN_HEIGHT_AT_EDGE * gridSize;
  const hasGrip = isElementOnCanvas(setting.elements.get(elementId));
  const distance = isLow && hasGrip ? (DISTANCE_FROM_EDGE * gridSize) / zoomScale : 0;
  const pos = getPoint(right + distance, outline.origin.y);
  return (
    <div className="QuickLineCreationTool" style={{ left: -origin.x, top: -origin.y }}>
      {drag?.grip === 'end' && (
        <Line
          line={shownLine}
          bezier={getLinePoints(getLineAims(shownLine, setting), undefined, gridSize).bezier}
          gridSize={gridSize}
        >
          <LineEdgeDropHints line={shownLine} drag={drag} setting={setting} />
        </Line>
      )}
      <DragHandle
        ref={yieldToDoubleClick}
        pos={pos}
        className={drag ? 'QuickLineHandle dragging' : 'QuickLineHandle'}
        title="Drag to draw a line"
        onPointerDown={(event) => startDrag(event, 'end')}
        onClick={() => create({ ...translate(CLICKED_LINE_REACH, toStoredPoint(pos, gridSize)), snapped: false })}
      />
    </div>
  );
}
