import { type SVGProps, useId } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { LINE_EDGES, LINE_STYLE, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineStyle, getLineWeight } from '#common/lines/linePropertyUtils.ts';
import type { BezierCurve } from '#common/maths/geometry/BezierCurve.ts';
import { LINE_HIT_AREA } from '../lineUiConstants.ts';
import { getLineSvgPath } from '../utils/lineGeometry.ts';
import { LineMarker } from './LineMarker.tsx';

/** The grid size at which a line is as many pixels wide as its weight says. */
const FULL_GRID_SIZE = 10;

type LineSvgProps = {
  line: ImQVElement;
  bezier: BezierCurve;
  gridSize: number;
  /** The events of the hit area. Without them the pointer passes through the line. */
  hitAreaEvents?: SVGProps<SVGPathElement>;
};

function getDashes(lineStyle: string | undefined, strokeWidth: number): SVGProps<SVGPathElement> {
  if (lineStyle === LINE_STYLE.DASHED) return { strokeDasharray: '5, 5' };
  return lineStyle === LINE_STYLE.DOTTED ? { strokeDasharray: `0, ${2 * strokeWidth}`, strokeLinecap: 'round' } : {};
}

type LinePathProps = SVGProps<SVGPathElement> & { bezier: BezierCurve; strokeWidth: number; lineStyle?: string };

const LinePath = ({ bezier, lineStyle, ...attributes }: LinePathProps) => (
  <path d={getLineSvgPath(bezier)} {...getDashes(lineStyle, attributes.strokeWidth)} {...attributes} />
);

const getLineMarkerId = (edge: LineEdgeName, id: string) => `marker-${edge}-${id}`;

export function LineSvg({ line, bezier, gridSize, hitAreaEvents }: LineSvgProps) {
  // The element's id would not do: a line and its preview are on the page together.
  const id = useId();
  const lineWeight = getLineWeight(line);
  const strokeWidth = (lineWeight * gridSize) / FULL_GRID_SIZE;

  return (
    <svg className="svg-line" aria-hidden>
      <defs>
        {LINE_EDGES.map((edge) => (
          <LineMarker
            key={edge}
            id={getLineMarkerId(edge, id)}
            edge={edge}
            markerStyle={getContentField<string>(line, `${edge}Style`)}
            lineWeight={lineWeight}
          />
        ))}
      </defs>
      {hitAreaEvents && <LinePath className="line-halo" bezier={bezier} strokeWidth={strokeWidth + 6} />}
      <LinePath className="line-casing" bezier={bezier} strokeWidth={strokeWidth + 3} />
      <LinePath
        className="line-path"
        bezier={bezier}
        strokeWidth={strokeWidth}
        lineStyle={getLineStyle(line)}
        markerStart={`url(#${getLineMarkerId('start', id)})`}
        markerEnd={`url(#${getLineMarkerId('end', id)})`}
      />
      {hitAreaEvents && (
        <LinePath {...hitAreaEvents} className="line-hit-area" bezier={bezier} strokeWidth={LINE_HIT_AREA} />
      )}
    </svg>
  );
}

export const LineGhostSvg = ({ ghosts }: { ghosts: BezierCurve[] }) => (
  <svg className="LineGhostSvg" aria-hidden>
    <path className="line-path ghost-line-path" d={ghosts.map(getLineSvgPath).join(' ')} />
  </svg>
);
