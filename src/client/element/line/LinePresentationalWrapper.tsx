import { getLineControl, getLineLabel, isLineLabelShown } from '#common/lines/linePropertyUtils.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { Line } from './Line.tsx';
import { LineLabel } from './label/LineLabel.tsx';
import { useLineSetting } from './useLineSetting.ts';
import { getLineAims, isLineFolded } from './utils/lineAims.ts';
import { getLinePoints } from './utils/lineGeometry.ts';

export function LinePresentationalWrapper({ element, gridSize }: ElementViewProps) {
  const setting = useLineSetting(element, gridSize);
  const aims = getLineAims(element, setting);
  const { bezier, controlPoint } = getLinePoints(aims, getLineControl(element), gridSize);

  return (
    <Line
      line={element}
      bezier={bezier}
      gridSize={gridSize}
      className={isLineFolded(element, setting) ? 'folded' : undefined}
    >
      {isLineLabelShown(element) && (
        <LineLabel line={element} controlPoint={controlPoint}>
          {getLineLabel(element)}
        </LineLabel>
      )}
    </Line>
  );
}
