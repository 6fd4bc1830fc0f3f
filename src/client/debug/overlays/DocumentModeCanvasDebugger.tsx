/*
 * Draws the reading order of a board as one svg, with filled boxes for elements, borders for
 * columns and numbered arrows for the path from one item to the next. The layout is walked from
 * clusters to columns to elements, and each level draws its reading lines after its children, so
 * they lie over the boxes they connect. Positions arrive in grid units and are turned into pixels
 * here.
 */
import type { Bounds, DocumentModeLayout, LayoutColumn, ReadingLine } from './documentModeLayout.ts';

/**
 * Picked by cluster position with a wrap: the ninth cluster has position 8, and 8 % 8 is 0, so it
 * gets the first colour again. The columns of one cluster share its colour.
 */
const CLUSTER_COLORS = [
  'rgba(255, 255, 0, 0.5)',
  'rgba(127, 219, 255, 0.5)',
  'rgba(46, 204, 64, 0.5)',
  'rgba(240, 18, 190, 0.5)',
  'rgba(57, 204, 204, 0.5)',
  'rgba(255, 133, 27, 0.5)',
  'rgba(255, 65, 54, 0.5)',
  'rgba(1, 255, 112, 0.5)',
];

/**
 * With a grid size of 10, left 2, right 5, top 1 and bottom 3 give x 20, y 10, width 30 and height
 * 20.
 */
const toBox = ({ top, left, right, bottom }: Bounds, gridSize: number) => ({
  x: left * gridSize,
  y: top * gridSize,
  width: (right - left) * gridSize,
  height: (bottom - top) * gridSize,
});

type ReadingLinesProps = { lines?: ReadingLine[]; level: 'cluster' | 'column' | 'element'; gridSize: number };

const ReadingLines = ({ lines = [], level, gridSize }: ReadingLinesProps) =>
  [...lines.entries()].map(([position, { start, end }]) => (
    <g key={position} className={`DocumentModeCanvasReadingLineDebugger reading-line ${level}`}>
      <line
        className="line"
        x1={start.x * gridSize}
        y1={start.y * gridSize}
        x2={end.x * gridSize}
        y2={end.y * gridSize}
        markerEnd="url(#arrow)"
      />
      <text className="order-marker" x={start.x * gridSize} y={start.y * gridSize} dy="-0.4em">
        {position + 1}
      </text>
    </g>
  ));

type ColumnProps = { column: LayoutColumn; color: string; order: string[]; gridSize: number };

const Column = ({ column, color, order, gridSize }: ColumnProps) => (
  <g className="DocumentModeCanvasColumnDebugger">
    <rect className="column-border" {...toBox(column.cluster.bounds, gridSize)} />
    {column.children?.map(({ cluster: { id, bounds } }) => {
      // An element whose id is not in the order is labelled 0, because indexOf answers -1.
      const box = toBox(bounds, gridSize);
      return (
        <g key={id} className="DocumentModeCanvasElementDebugger element">
          <rect {...box} fill={color} />
          <text className="order element-id" x={box.x} y={box.y} dx="0.4em" dy="1.2em">
            {order.indexOf(id) + 1} · {id.slice(-4)}
          </text>
        </g>
      );
    })}
    <ReadingLines lines={column.readingData} level="element" gridSize={gridSize} />
  </g>
);

export function DocumentModeCanvasDebugger({ layout, gridSize }: { layout: DocumentModeLayout; gridSize: number }) {
  // The defaults let a layout without order or details render an empty svg instead of failing in
  // the destructuring.
  const { order = [], details: { children: clusters = [], readingData } = {} } = layout;

  return (
    <svg className="DocumentModeCanvasDebugger" aria-hidden>
      <marker id="arrow" markerWidth={5} markerHeight={5} refX={5} refY={2} orient="auto">
        <path d="M0 0V4L6 2Z" fill="context-stroke" />
      </marker>
      {[...clusters.entries()].map(([position, cluster]) => (
        <g key={position} className="DocumentModeCanvasClusterDebugger">
          {[...(cluster.children ?? []).entries()].map(([columnPosition, column]) => (
            <Column
              key={columnPosition}
              color={CLUSTER_COLORS[position % CLUSTER_COLORS.length]}
              {...{ column, order, gridSize }}
            />
          ))}
          <ReadingLines lines={cluster.readingData} level="column" gridSize={gridSize} />
        </g>
      ))}
      <ReadingLines lines={readingData} level="cluster" gridSize={gridSize} />
    </svg>
  );
}
