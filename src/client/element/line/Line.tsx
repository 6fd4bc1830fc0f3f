import type { CSSProperties, ReactNode, Ref, SVGProps } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getColor } from '#common/elements/utils/elementPropertyUtils.ts';
import type { BezierCurve } from '#common/maths/geometry/BezierCurve.ts';
import { classNames } from '../../utils/classNames.ts';
import { getColorCssValue } from '../utils/elementColorStyleUtils.ts';
import { LineSvg } from './svg/LineSvg.tsx';
import './Line.scss';

type LineProps = {
  line: ImQVElement;
  bezier: BezierCurve;
  gridSize: number;
  id?: string;
  ref?: Ref<HTMLDivElement>;
  className?: string;
  hitAreaEvents?: SVGProps<SVGPathElement>;
  children?: ReactNode;
};

/** A node without size at the line's position. The stroke and the children count from there. */
export function Line({ id, ref, className, children, ...stroke }: LineProps) {
  const style = { '--line-color': getColorCssValue(getColor(stroke.line)) } as CSSProperties;

  return (
    <div id={id} ref={ref} className={classNames('Line', className)} style={style}>
      <LineSvg {...stroke} />
      {children}
    </div>
  );
}
