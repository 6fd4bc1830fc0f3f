import type { HTMLAttributes } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getColor } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getColorCssValue, getCssPropertyForLineLabelOnColor } from '../../utils/elementColorStyleUtils.ts';
import './LineLabel.scss';

type LineLabelProps = HTMLAttributes<HTMLDivElement> & { line: ImQVElement; controlPoint: Point };

/** The label interrupts a plain line on the board's colour; on a coloured line it is a tag of that colour. */
export function LineLabel({ line, controlPoint, className, ...attributes }: LineLabelProps) {
  const isColored = getColorCssValue(getColor(line)) !== null;
  const color = isColored ? getCssPropertyForLineLabelOnColor(getColor(line)) : undefined;

  return (
    <div
      {...attributes}
      className={classNames('LineLabel', className, { colored: isColored })}
      style={{ left: controlPoint.x, top: controlPoint.y, color }}
    />
  );
}
