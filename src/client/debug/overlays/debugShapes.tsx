// Parts of an svg, in its pixels.
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export const DebugUIPoint = ({ offset, color }: { offset: Point; color: string }) => (
  <circle className="DebugUIPoint" cx={offset.x} cy={offset.y} r={5} fill={color} />
);

/** The vector ends at `offset`. */
export const DebugUILineVector = ({ vector, offset, color }: { vector: Point; offset: Point; color: string }) => (
  <line
    className="DebugUILineVector DebugUILineVector--positioner"
    x1={offset.x - vector.x}
    y1={offset.y - vector.y}
    x2={offset.x}
    y2={offset.y}
    stroke={color}
    strokeWidth={2}
  />
);
