import { LINE_MARKER_STYLE, LINE_WEIGHT, type LineEdgeName } from '#common/lines/lineConstants.ts';

type LineMarkerProps = { id: string; edge: LineEdgeName; markerStyle?: string | null; lineWeight: number };

/** The size in stroke widths. A head grows more slowly than its line. */
function getMarkerSize(lineWeight: number) {
  if (lineWeight <= LINE_WEIGHT.S) return 8 / lineWeight;
  return (lineWeight <= LINE_WEIGHT.M ? 10 : 13) / lineWeight;
}

function ArrowMarker({ id, edge, lineWeight }: LineMarkerProps) {
  const size = getMarkerSize(lineWeight);
  const [base, tip, refX] = edge === 'start' ? [size, 0, 1] : [0, size, size - 1];

  return (
    <marker id={id} className="arrow" orient="auto" markerWidth={size} markerHeight={size} refX={refX} refY={size / 2}>
      <path d={`M${base} 0 L${tip} ${size / 2} L${base} ${size} z`} />
    </marker>
  );
}

/** The marker is as wide as the stroke, whose end it rounds. */
const RoundMarker = ({ id }: LineMarkerProps) => (
  <marker
    id={id}
    className="arrow"
    orient="auto"
    viewBox="0 0 2 2"
    markerWidth={1}
    markerHeight={1}
    refX={0.7}
    refY={1}
  >
    <circle cx={1} cy={1} r={1} />
  </marker>
);

export const LineMarker = (props: LineMarkerProps) =>
  props.markerStyle === LINE_MARKER_STYLE.ARROW ? <ArrowMarker {...props} /> : <RoundMarker {...props} />;
